export { AssistantScreen as AssistantPage } from './screen/AssistantScreen';
