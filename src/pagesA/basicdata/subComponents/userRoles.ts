import { readErp, readList } from '@/api/askErp'
import type { MasterRecord } from '@/record/useRecordPage'

/** Of the roles of a user his page shows the first, as `Role_Id`. */
export interface User extends MasterRecord {
  User_Department?: string
  Role_Id?: string
  UserRole?: { Role_Id: string; User_Id?: string }[]
}

/** Only both make a user who can be changed: without his roles a save would take them from him. */
export async function readUser(UserId: string): Promise<User | null> {
  const [user, roles] = await Promise.all([
    readErp<User | null>('api/SystemManager/User/GetEntity', { UserId }),
    readList<{ RoleId: string }>('api/SystemManager/UserRole/GetUserRoleByUserId', { UserId }),
  ])
  if (!user) return null
  if (!user.F_Id) throw '没有找到该用户的资料'
  const UserRole = roles.map(({ RoleId }) => ({ Role_Id: RoleId, User_Id: user.F_Id }))
  return { ...user, UserRole, Role_Id: UserRole[0]?.Role_Id ?? '' }
}

/** What is sent: the shown role in place of the first one, and the others as they are. */
export function userBody(user: User): User {
  const { F_Id: User_Id, User_Department = '', Role_Id = '', UserRole = [] } = user
  const roles = new Set([Role_Id, ...UserRole.slice(1).map((role) => role.Role_Id)].filter(Boolean))
  return {
    ...user,
    UserDepartment: [{ Department_Id: User_Department, User_Id }],
    UserRole: (roles.size ? [...roles] : ['']).map((Role_Id) => ({ Role_Id, User_Id })),
  }
}
