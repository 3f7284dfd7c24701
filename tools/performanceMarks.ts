// The page in which these tests run has a clock, and lacks the marks that a browser sets on it.
import { performance } from 'node:perf_hooks';

Object.defineProperty(globalThis, 'performance', { value: performance, configurable: true, writable: true });
