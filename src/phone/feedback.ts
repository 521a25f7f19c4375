export interface ToastOptions {
  /** Milliseconds; 1500 by default. */
  duration?: number
}

export function showToast(text: string, options: ToastOptions = {}): void {
  console.log(text, options)
}
