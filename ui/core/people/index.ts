export {
  type CompanyEmployee,
  getCompanyEmployees,
  type PersonOption,
  useCompanyEmployees,
} from './employees';
export { getCachedGroupName } from './group-names';
export { PeopleList, PeoplePicker } from './PeoplePicker';
export { PersonChip } from './PersonChip';
export { PersonName } from './PersonName';
