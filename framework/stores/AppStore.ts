import { Store } from './Store';

class App extends Store {
  #name = '';

  setAppName(name: string): void {
    this.#name = name;
  }
  getAppName(): string {
    return this.#name;
  }
}
export const AppStore = new App();
