import type { Row } from '@/utils/records'

/** The ERP token record of the login, with the user's entity laid over it. */
export interface SessionUser {
  Token: string
  UserId: string
  /** The account book that the token opens; empty for a user who belongs to none. */
  UserBook?: string
  UserBookNick?: string
  UserName: string
  UserNick: string
  UserIcon: string
  UserPhone: string
}

export interface ErpUserInfo {
  UserInfo: {
    UserId: string
    UserNick: string
    /** The name of his account. */
    UserName?: string
    UserDepartmentId: string
    UserDepartment: string
    /** The code of the account book. */
    UserBook: string
    UserPhone: string
  }
}

/** A company, as the user center lists it. */
export interface AccountBook extends Row {
  App_Id: string
  /** Its code. */
  App_Name: string
  App_Nick: string
  App_Icon?: string
  /** Until when the company can be used; empty for one without end. */
  App_Deadline?: string
}

/** An entry of the user's menu tree. */
export interface MenuNode {
  /** Documents use it as their form id. */
  id: string
  path: string
  /** The entry belongs to the phone app. */
  isApp?: boolean
  btns?: { name: string; nick?: string }[]
  routes?: MenuNode[]
}

export interface HostRecord {
  Host_Id: string
  Host_Name: string
  Host_Nick: string
  Host_Url: string
}

/** A named pair of servers: the interface and the files. */
export interface ServerAddress {
  name: string
  api: string
  server: string
}

/** A view that the user saved on the server: a query scheme, a sort, the columns of a table. */
export interface UserViewEntry {
  /** Empty for a new one. */
  F_Id: string
  UserView_Type: string
  UserView_Identity: string
  UserView_Config: string
  UserView_User?: string | null
}

/** Saved views by their `UserView_Identity`; `config` is JSON text. */
export type UserViews = Record<string, { id: string; config: string }>

export interface SysParam {
  Parameter_Name: string
  Parameter_Value: string
}
