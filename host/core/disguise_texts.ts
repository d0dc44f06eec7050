/** What texts are disguised as in one language: each of the 16 letters or words stands for half a byte. */
export interface DisguiseTexts {
  readonly letters: string;
  readonly words: readonly string[];
  readonly fullStop: string;
  /** Ready-made texts around the hidden one; "{}" is its place. */
  readonly around: string;
  readonly ordinary: string;
  /** Long, and rich in letters that Latin and Cyrillic share. */
  readonly lookAlike: string;
}

const english =
  "once a year people come to see the old oak close to the coast, where a calm ocean and open space make peace a " +
  "common experience. we take coffee, cake, peaches and a piece of cheese, place a cloth on the grass and read aloud " +
  "to each other. an accordion plays across the cove, children race along the edge of the cape, and a couple of " +
  "pelicans escape the cold breeze. people who come here once come back each season, because the place has a special " +
  "appeal: no office, no phone, no exact schedule. except for an expected shower, the peaceful afternoon passes at a " +
  "relaxed pace, and once more we exchange addresses, embrace each other and accept that a new year has to pass " +
  "before we can meet again.";

const russian =
  "однажды весной соседи собрались на поляне около старого сарая, чтобы вместе посадить сад. сперва копали ямы, " +
  "потом носили воду с реки, а после обеда пели песни и рассказывали старые сказки. хорошо, когда рядом есть " +
  "спокойные люди, которые всегда готовы помочь. солнце село, похолодало, и хозяева пригласили всех на чай с " +
  "пирогами, сахаром и вареньем. осенью они опять собрались посмотреть, как подросли первые саженцы, и решили " +
  "построить скамейку, откуда хорошо видно озеро, поле и далёкие холмы. с тех пор каждое воскресенье здесь " +
  "отдыхает половина посёлка, а старый сарай превратился в просторную столовую.";

export const disguiseTexts: Readonly<Record<string, DisguiseTexts>> = {
  en: {
    letters: "etaoinshrdlucmfw",
    words: "tea sun rain road home blue river bread moon bird snow green wind stone song boat".split(" "),
    fullStop: ".",
    around: "Look what the cat typed today: {} Isn't it sweet?",
    ordinary: "See you at eight, I'll bring the cake.",
    lookAlike: english,
  },
  fa: {
    letters: "اینردموهتبسشکلگف",
    words: "باران خانه راه چای ماه نان گل باد رود کوه سبز آب شب روز دوست آواز".split(" "),
    fullStop: ".",
    around: "ببین گربه امروز چه نوشت: {} بامزه نیست؟",
    ordinary: "ساعت هشت می‌بینمت، کیک را من می‌آورم.",
    lookAlike: english,
  },
  ru: {
    letters: "оеаинтсрвлкмдпуя",
    words: "чай дом снег река хлеб луна ветер сад море лес день ночь друг путь песня камень".split(" "),
    fullStop: ".",
    around: "Смотри, что сегодня напечатал кот: {} Правда, мило?",
    ordinary: "Увидимся в восемь, торт я принесу.",
    lookAlike: russian,
  },
  zh: {
    letters: "天地人山水火木金日月风云花草春秋",
    words: "下雨 回家 喝茶 月亮 河水 面包 花园 大风 青山 绿叶 晚上 早上 朋友 唱歌 石头 天空".split(" "),
    fullStop: "。",
    around: "看看猫今天打了什么：{} 可爱吧？",
    ordinary: "八点见，我带蛋糕来。",
    lookAlike: english,
  },
};
