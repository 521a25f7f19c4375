/** Newer versions of Node.js have a browser's locks, too, and those don't follow the clock of a test. */
Object.defineProperty(globalThis, 'navigator', { value: undefined, configurable: true, writable: true })
