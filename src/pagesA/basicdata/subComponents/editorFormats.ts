/*
 * Sets Quill up for rich text whose look is held in inline styles, and describes the toolbar that
 * goes with it. Importing the module registers the formats with Quill as a side effect, so it has
 * to be loaded before an editor that uses them is created. `formats` names what a text may have,
 * and the buttons in `toolbar` refer to those names or to an action of the editor.
 */
import { Scope, StyleAttributor } from 'parchment'
import Quill from 'quill'
import { ColorAttributor } from 'quill/formats/color'
import 'quill/dist/quill.core.css'
import icons from 'quill/ui/icons'

// As styles of their own, formats need no classes where the text is shown.
const block = { scope: Scope.BLOCK }
const inline = { scope: Scope.INLINE }
/**
 * Each entry pairs a format name with its CSS property. The registration and `formats` both go by
 * `attrName`, so a style added here is registered and allowed at once. The colour attributors turn
 * rgb() values from the DOM into hex, which lets them match values like '#0000ff' in the toolbar.
 */
const styles = [
  new StyleAttributor('align', 'text-align', block),
  new StyleAttributor('direction', 'direction', block),
  new StyleAttributor('lineHeight', 'line-height', block),
  new StyleAttributor('marginTop', 'margin-top', block),
  new StyleAttributor('marginBottom', 'margin-bottom', block),
  new StyleAttributor('letterSpacing', 'letter-spacing', inline),
  new StyleAttributor('fontFamily', 'font-family', inline),
  new StyleAttributor('fontSize', 'font-size', inline),
  new ColorAttributor('color', 'color', inline),
  new ColorAttributor('backgroundColor', 'background-color', inline),
]

const BlockEmbed = Quill.import('blots/block/embed') as { new (): object }
/**
 * A horizontal rule as a block of its own, without text in it. `blotName` has to agree with the
 * name in `others`, or the editor wouldn't allow it.
 */
class Divider extends BlockEmbed {
  static blotName = 'divider'
  static tagName = 'hr'
}

// The `true` lets these take the place of formats that Quill already has under the same name, such
// as align, without an error in the console.
Quill.register(
  Object.fromEntries([
    ...styles.map((style) => [`formats/${style.attrName}`, style]),
    ['formats/divider', Divider],
  ]),
  true,
)

/**
 * Names that Quill knows itself, except for the divider registered above.
 */
const others = 'bold italic underline strike list indent header script image divider'.split(' ')
/** All that a text can have; what else is pasted comes without its look. */
export const formats = [...styles.map(({ attrName }) => attrName), ...others]

export interface ToolButton {
  label: string
  /** What the button shows: an SVG, or a short text. */
  icon: string
  /** A format with its value, or what the editor does. */
  act: [format: string, value: unknown] | 'clean' | 'date' | 'undo' | 'redo' | 'divider' | 'picture' | 'clear'
  /** It stands out while the text has the format, with any value or with this one. */
  lit?: 'any' | 'same'
}

/**
 * The same object seen in two ways: a plain format has its SVG directly, as in `svg.bold`, one
 * with several values has an object of them, as in `svgs.align.center`. The casts hide a wrong key
 * from the type checker.
 */
const svg = icons as unknown as Record<string, string>
/** The icons of formats with several values, by value. */
const svgs = icons as unknown as Record<string, Record<string, string>>
const button = (
  label: string,
  icon: string,
  act: ToolButton['act'],
  lit?: ToolButton['lit'],
): ToolButton => ({ label, icon, act, lit })

/**
 * With 'same', the button for centring is lit only in centred text; with 'any', the one for line
 * height is lit at whatever height is set. The indent buttons have no `lit`, since '+1' and '-1'
 * are steps and the text holds the resulting level.
 */
export const toolbar: ToolButton[] = [
  button('粗体', svg.bold!, ['bold', true], 'any'),
  button('斜体', svg.italic!, ['italic', true], 'any'),
  button('下划线', svg.underline!, ['underline', true], 'any'),
  button('删除线', svg.strike!, ['strike', true], 'any'),
  button('左对齐', svgs.align!['']!, ['align', 'left'], 'same'),
  button('居中', svgs.align!.center!, ['align', 'center'], 'same'),
  button('右对齐', svgs.align!.right!, ['align', 'right'], 'same'),
  button('两端对齐', svgs.align!.justify!, ['align', 'justify'], 'same'),
  button('行高', '行高', ['lineHeight', '2'], 'any'),
  button('字距', '字距', ['letterSpacing', '2em'], 'any'),
  button('段前距', '段前', ['marginTop', '20px'], 'any'),
  button('段后距', '段后', ['marginBottom', '20px'], 'any'),
  button('清除格式', svg.clean!, 'clean'),
  button('字体', '字体', ['fontFamily', 'Pacifico'], 'any'),
  button('字号', '字号', ['fontSize', '24px'], 'same'),
  button('文字颜色', svg.color!, ['color', '#0000ff'], 'same'),
  button('背景颜色', svg.background!, ['backgroundColor', '#00ff00'], 'same'),
  button('日期', '日期', 'date'),
  button('待办列表', svgs.list!.check!, ['list', 'unchecked']),
  button('编号列表', svgs.list!.ordered!, ['list', 'ordered'], 'same'),
  button('项目列表', svgs.list!.bullet!, ['list', 'bullet'], 'same'),
  button('撤销', '撤销', 'undo'),
  button('重做', '重做', 'redo'),
  button('减少缩进', svgs.indent!['-1']!, ['indent', '-1']),
  button('增加缩进', svgs.indent!['+1']!, ['indent', '+1']),
  button('分割线', '——', 'divider'),
  button('图片', svg.image!, 'picture'),
  button('标题', svgs.header!['1']!, ['header', 1], 'same'),
  button('下标', svgs.script!.sub!, ['script', 'sub'], 'same'),
  button('上标', svgs.script!.super!, ['script', 'super'], 'same'),
  button('清空', '清空', 'clear'),
  button('从右到左', svgs.direction!.rtl!, ['direction', 'rtl'], 'same'),
]
