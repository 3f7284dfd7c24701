import { Store } from './Store';

class App extends Store {
  #name = '';

  // This app uses nothing of what follows.
  setAppName(name: string): void {
    this.#name = name;
  }
  getAppName(): string {
    return this.#name;
  }
}
export const AppStore = new App();
