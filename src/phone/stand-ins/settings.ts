/** What this simulated phone is like. A development page changes it. */
import { storage } from '../storage/storage'
import { TEST_PEOPLE } from './people'

export interface SimulatedPhone {
  /** "not-enrolled" is a phone with a sensor that knows no finger yet. */
  biometric: 'fingerprint' | 'face' | 'not-enrolled' | 'none'
  mobileData: boolean
  /** The test person whose number the SIM card has. */
  simOwner: string
}

const KEY = 'simulated_phone'
const NEW_PHONE: SimulatedPhone = { biometric: 'fingerprint', mobileData: true, simOwner: TEST_PEOPLE[0].id }
const THIS_MACHINE = /^(.+\.)?localhost$|^127\.|^\[::1\]$/

/** For trying. On a site for families nobody is a test person, and a sensor that anybody can answer for locks nothing. */
export const hasTestPeople = () => THIS_MACHINE.test(location.hostname)

export function simulatedPhone(): SimulatedPhone {
  return { ...NEW_PHONE, ...storage.get<Partial<SimulatedPhone>>(KEY) }
}

export function changeSimulatedPhone(change: Partial<SimulatedPhone>): void {
  storage.set(KEY, { ...simulatedPhone(), ...change })
}
