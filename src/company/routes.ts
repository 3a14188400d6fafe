import { type Routes, texts } from '../core/navigation/routes';

interface Params {
  Company: undefined;
  /** Without an id it is the current company. */
  InviteToCompany: { organizationId?: string; organizationName?: string } | undefined;
  EnterpriseWorkbenchDisplay: { organizationId?: string; organizationName?: string } | undefined;
  CustomerList: undefined;
  AddCustomer: undefined;
  CustomerInviteQr: undefined;
  SendCustomerInvite: undefined;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const companyRoutes: Routes<keyof Params> = {
  Company: {
    load: async () => (await import('./workspaces/CompanyScreen')).CompanyScreen,
  },
  InviteToCompany: {
    title: '邀请加入企业',
    read: texts([], ['organizationId', 'organizationName']),
    load: async () => (await import('./invitations/InviteToCompanyScreen')).InviteToCompanyScreen,
  },
  EnterpriseWorkbenchDisplay: {
    read: texts([], ['organizationId']),
    load: async () => (await import('./arrangement/WorkbenchDisplayScreen')).WorkbenchDisplayScreen,
  },
  CustomerList: {
    load: async () => (await import('./customers/CustomerListScreen')).CustomerListScreen,
  },
  AddCustomer: {
    presentation: 'transparentModal',
    animation: 'fade',
    load: async () => (await import('./customers/AddCustomerScreen')).AddCustomerScreen,
  },
  CustomerInviteQr: {
    title: '客户邀请二维码',
    load: async () => (await import('./customers/CustomerInviteQrScreen')).CustomerInviteQrScreen,
  },
  SendCustomerInvite: {
    title: '选择被邀请人',
    isOfCompany: true,
    load: async () =>
      (await import('./invitations/SendCustomerInviteScreen')).SendCustomerInviteScreen,
  },
};
