/** The words that have a drawn picture, by folder. The server keeps the drawings. */
const DRAWN_WORDS = {
  fruits: 'durian starfruit passion-fruit',
  'pre-a1': 'day friend farmer teacher desk up down under walk run block room park zoo garden tablet eat drink',
  common: 'grass night cup',
  '5-6':
    'basket battery beside biscuit cashier classmate climb cook draw dumpling fireman headteacher kilo laptop market ' +
    'metre motorcycle museum office onion postman radio scared scissors sing singer skate station stop sunny thank ' +
    'tooth trunk vet way week',
}

const OTHER_NAMES: Readonly<Record<string, readonly string[]>> = {
  starfruit: ['starfruit', 'carambola'],
  'passion-fruit': ['passion_fruit', 'passion fruit'],
}

export const VOCAB_STATIC_PICTURES: ReadonlyMap<string, string> = new Map(
  Object.entries(DRAWN_WORDS).flatMap(([folder, files]) =>
    files
      .split(' ')
      .flatMap(file =>
        (OTHER_NAMES[file] ?? [file]).map(word => [word, `/static/cefr-vocab/${folder}/${file}.png`] as const),
      ),
  ),
)

/** For a question without an English word: the emoji of each category that its explanation names. */
// prettier-ignore
export const CATEGORY_HINT_EMOJIS: readonly (readonly [name: string, emoji: string])[] = [
  ['动物', '🐾'], ['水果', '🍎'], ['颜色', '🎨'], ['数字', '🔢'], ['身体', '🧒'], ['食物', '🍽️'], ['交通', '🚗'],
  ['文具', '✏️'], ['家居', '🏠'], ['服饰', '👕'], ['植物', '🌿'], ['自然', '🌤️'], ['饮品', '🥤'], ['玩具', '🧸'],
  ['职业', '👩‍🏫'], ['乐器', '🎵'], ['季节', '🍂'], ['情绪', '😊'], ['地形', '⛰️'], ['花卉', '🌸'], ['昆虫', '🐛'],
  ['水域', '💧'], ['建筑', '🏗️'], ['户外', '🌳'], ['质感', '✨'], ['外形', '📐'], ['温度', '🌡️'], ['速度', '💨'],
  ['状态', '✨'], ['时间', '⏰'], ['土质', '🟤'], ['石头', '🪨'], ['树木', '🌲'], ['小虫', '🐛'], ['地貌', '🏞️'],
  ['调味', '🧂'], ['点心', '🍰'], ['食材', '🥗'], ['果蔬', '🥬'], ['车辆', '🚙'], ['家电', '📺'], ['房屋', '🏠'],
  ['教室', '🏫'], ['餐具', '🍴'], ['服饰', '👗'], ['水生', '🐟'], ['农场', '🚜'], ['两栖', '🐸'], ['肉食', '🥩'],
  ['日常', '🏠'],
]

/** In an explanation, the question's English word stands directly after one of these. */
export const WORD_INTRODUCERS: readonly string[] =
  '单词 词汇 物品 景物 部位 成员 工具 动物 水果 食物 自然 饮品 身体 家庭 玩具 建筑 交通 文具 植物 颜色 数字 调味 农场 水生 两栖 肉食 日常'.split(
    ' ',
  )
