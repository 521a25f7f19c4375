/*
 * Stores one chat configuration under a fixed id: the default one, made for the demo account of
 * the sport agent.
 */
import { defaultCsConfig } from '@/model/chat/cs-config'
import { HubCsConfigs } from '../chat-settings/records'
import type { DemoContent } from '../core/services'
import { demoAccounts } from './accounts'

const SWIMMING_CLASS = 531

const fill: DemoContent = ({ db }) => {
  db.collection(HubCsConfigs).insert({ id: SWIMMING_CLASS, csConfig: defaultCsConfig(demoAccounts.sportAgent.id) })
}

export default fill
