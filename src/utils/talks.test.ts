/*
 * Checks how messages are grouped, counted, ordered and dated, with malformed contents mixed in
 * among the good ones.
 */
import { expect, test, vi } from 'vitest'
import { groupTalks, type Talk } from './talks'

/**
 * A name that is no string becomes the content itself, so undefined yields a message that can't be
 * parsed.
 */
const talk = (id: string, name: unknown, CreateTime: string, Talk_Done?: boolean) =>
  ({
    Talk_Id: id,
    Talk_Context: typeof name === 'string' ? JSON.stringify({ code: 3, context: [name] }) : name,
    Talk_Done,
    CreateTime,
  }) as Talk

test('messages in their groups: unread ones first, then the newer; odd messages spoil nothing', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const groups = groupTalks([
    talk('1', '已读', '2024-06-03 10:00:00', true),
    talk('2', '两条', '2024-05-01 08:00:00', false),
    talk('3', undefined, '2024-06-09 10:00:00', false),
    talk('4', '无标记', '2024-05-02 08:00:00'),
    ...['升级通知', 'null', '{"code":3}'].map((text, i) => ({
      ...talk(`odd${i}`, '', ''),
      Talk_Context: text,
    })),
    talk('5', '两条', '2024-04-30 08:00:00', false),
    talk('6', '无日期', '', true),
  ])
  // A message without `Talk_Done` counts as unread, which puts its group before the older unread
  // one.
  expect(
    groups.map(({ name, contextArr, noReadCount }) => [name, contextArr.map((t) => t.Talk_Id), noReadCount]),
  ).toEqual([
    ['无标记', ['4'], 1],
    ['两条', ['2', '5'], 2],
    ['已读', ['1'], 0],
    ['无日期', ['6'], 0],
  ])
  // An empty date gives NaN, which is never greater, so the group's time stays 0.
  expect(groups.map((group) => group.maxCreateTime)).toEqual([
    ...['2024-05-02T08:00', '2024-05-01T08:00', '2024-06-03T10:00'].map((time) => new Date(time).getTime()),
    0,
  ])
  // One for the undefined content and three for the odd texts; "null" and the one without a
  // context are valid JSON, yet are refused too.
  expect(log).toHaveBeenCalledTimes(4)
})
