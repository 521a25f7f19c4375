/** The check that the phone's owner holds it. A browser has none for apps, so a prompt asks what the sensor saw. */
import { PhoneFailure } from '../failure'
import { askOnPhone, type Question } from '../stand-ins/prompt'
import { hasTestPeople, simulatedPhone } from '../stand-ins/settings'
import { say } from '../stand-ins/texts'

export interface BiometricSupport {
  supported: boolean
  /** The phone knows a face or finger, so the check can be passed. */
  enrolled: boolean
  kind: 'face' | 'fingerprint' | 'none'
}

/** The `code` of the failure that a check ends with. */
type BiometricFailureCode = 'CANCELLED' | 'FAILED' | 'LOCKOUT' | 'UNSUPPORTED'

type SensorAnswer = 'match' | 'mismatch' | 'fault'

const MAX_MISMATCHES = 5

export function biometricSupport(): BiometricSupport {
  const biometric = hasTestPeople() ? simulatedPhone().biometric : 'none'
  if (biometric === 'none') return { supported: false, enrolled: false, kind: 'none' }
  if (biometric === 'not-enrolled') return { supported: true, enrolled: false, kind: 'fingerprint' }
  return { supported: true, enrolled: true, kind: biometric }
}

/** Resolves when the owner has passed; otherwise rejects with a `BiometricFailureCode`. `reason` is shown. */
export async function checkBiometric(reason: string): Promise<void> {
  const { enrolled, kind } = biometricSupport()
  if (!enrolled) throw failure('UNSUPPORTED', '设备未开启面容或指纹')
  await (kind === 'face' ? checkFace(reason) : checkFinger(reason))
}

async function checkFace(reason: string): Promise<void> {
  const answer = await askSensor({
    title: say('face'),
    text: reason,
    choices: [{ value: 'match', label: say('rightFace') }],
    faults: [{ value: 'mismatch', label: say('wrongFace') }],
  })
  if (answer !== 'match') throw failure('FAILED', '生物识别未通过')
}

/** A wrong finger may try again, until there were too many. */
async function checkFinger(reason: string): Promise<void> {
  for (let mismatches = 0; mismatches < MAX_MISMATCHES; mismatches++) {
    const answer = await askSensor({
      title: say('fingerprint'),
      text: mismatches ? say('triesLeft', { count: MAX_MISMATCHES - mismatches }) : reason,
      choices: [{ value: 'match', label: say('rightFinger') }],
      faults: [
        { value: 'mismatch', label: say('wrongFinger') },
        { value: 'fault', label: say('sensorFault') },
      ],
    })
    if (answer === 'match') return
    if (answer === 'fault') throw failure('FAILED', '指纹验证失败')
  }
  throw failure('LOCKOUT', '指纹尝试次数过多')
}

async function askSensor(question: Question<SensorAnswer>): Promise<SensorAnswer> {
  const answer = await askOnPhone(question).answer
  if (!answer) throw failure('CANCELLED', 'cancelled')
  return answer
}

function failure(code: BiometricFailureCode, text: string): PhoneFailure {
  return new PhoneFailure(text, code)
}
