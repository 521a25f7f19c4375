/** Each word with its emoji, and after that any others that also fit it. */
const BANK_WORDS = `
  mum 👩 👩‍🦰, dad 👨 🧔, baby 👶 🍼, mother 👩 👩‍🦰, father 👨 🧔, grandma 👵, grandpa 👴,
  grandmother 👵, grandfather 👴, brother 👦, sister 👧, family 👨‍👩‍👧, girl 👧, boy 👦, friend 👫 👭,
  teacher 👩‍🏫 👨‍🏫, classmate 👫, student 🧑‍🎓 👩‍🎓, farmer 👨‍🌾 👩‍🌾, doctor 👨‍⚕️ 👩‍⚕️,
  nurse 👩‍⚕️, chef 👨‍🍳 👩‍🍳, worker 👷 👨‍🏭, builder 👷, pilot 👨‍✈️ 👩‍✈️, artist 👩‍🎨 👨‍🎨,
  fireman 👨‍🚒, singer 👩‍🎤 👨‍🎤, policeman 👮, astronaut 🧑‍🚀, scientist 👩‍🔬 👨‍🔬, dancer 💃 🕺,
  mechanic 👨‍🔧 👩‍🔧, detective 🕵️, judge 🧑‍⚖️,

  eye 👁️ 👀, ear 👂, nose 👃, mouth 👄, hand ✋ 🖐️, tooth 🦷, foot 🦶 👣, leg 🦵, arm 💪, tongue 👅,
  finger ☝️ 👆, thumb 👍, face 🙂, heart ❤️, bone 🦴, brain 🧠, lips 👄 💋, red 🔴 🟥, blue 🔵 🟦,
  green 🟢 🟩, yellow 🟡 🟨, black ⚫ ⬛, white ⚪ ⬜, purple 🟣 🟪, brown 🟤 🟫, happy 😄 😊, sad 😢 😞,
  angry 😠 😡, scared 😨 😱, tired 🥱 😴, sick 🤒 🤢, cold 🥶, surprised 😮 😲,

  cat 🐱 🐈, dog 🐶 🐕, fish 🐟 🐠, bird 🐦, rabbit 🐰 🐇, duck 🦆, pig 🐷 🐖, monkey 🐵 🐒, lion 🦁,
  panda 🐼, elephant 🐘, tiger 🐯 🐅, horse 🐴 🐎, cow 🐮 🐄, sheep 🐑, frog 🐸, bear 🐻, snake 🐍,
  giraffe 🦒, mouse 🐭 🐁, bee 🐝, whale 🐳 🐋, tree 🌳 🌲, flower 🌸 🌼 🌷, grass 🌱 🌿, leaf 🍃 🍁,
  rose 🌹, cactus 🌵, sunflower 🌻, mushroom 🍄, bamboo 🎋 🎍,

  apple 🍎 🍏, banana 🍌, orange 🍊 🟠, pear 🍐, grape 🍇, peach 🍑, lemon 🍋, mango 🥭, cherry 🍒,
  watermelon 🍉, strawberry 🍓, pineapple 🍍, coconut 🥥, kiwi 🥝, carrot 🥕, tomato 🍅, corn 🌽, onion 🧅,
  potato 🥔, pepper 🫑 🌶️, cucumber 🥒, broccoli 🥦, garlic 🧄, eggplant 🍆, rice 🍚, bread 🍞 🥖,
  egg 🥚 🍳, cake 🍰 🎂, biscuit 🍪, dumpling 🥟, noodles 🍜 🍝, pizza 🍕, hamburger 🍔, sandwich 🥪,
  chocolate 🍫, cheese 🧀, soup 🍲 🥣, meat 🥩 🍖, salad 🥗, water 💧 🚰, milk 🥛 🍼, juice 🧃 🍹,
  tea 🍵 🫖, coffee ☕, cola 🥤, salt 🧂, honey 🍯, butter 🧈, chilli 🌶️,

  zero 0️⃣, one 1️⃣, two 2️⃣, three 3️⃣, four 4️⃣, five 5️⃣, six 6️⃣, seven 7️⃣, eight 8️⃣, nine 9️⃣,
  ten 🔟, hundred 💯, kilo ⚖️, metre 📏, degree 🌡️, day 🌞, night 🌃 🌙, morning 🌅 🌄, evening 🌇 🌆,
  week 📅 🗓️, clock ⏰ 🕒, birthday 🎂,

  bed 🛏️, cup ☕, spoon 🥄, chair 🪑, door 🚪, sofa 🛋️, bowl 🥣, basket 🧺, key 🔑 🗝️, window 🪟,
  mirror 🪞, television 📺, hat 👒 🎩 🧢, shoe 👟 👞, sock 🧦, dress 👗, coat 🧥, scarf 🧣, gloves 🧤,
  shirt 👕 👔, trousers 👖, boots 👢 🥾, glasses 👓,

  car 🚗 🚙, bus 🚌 🚍, bike 🚲, train 🚂 🚆, motorcycle 🏍️, plane ✈️ 🛩️, boat ⛵ 🚤, taxi 🚕 🚖,
  truck 🚚 🚛, helicopter 🚁, ship 🚢 🛳️, tractor 🚜, rocket 🚀, up ⬆️, down ⬇️, left ⬅️ 👈, right ➡️ 👉,
  station 🚉, bridge 🌉, castle 🏰 🏯, tower 🗼, walk 🚶, run 🏃, swim 🏊, climb 🧗, skate ⛸️ 🛹,
  ride 🚴 🏇, stop 🛑 ✋, map 🗺️,

  sun ☀️ 🌞, moon 🌙 🌕, star ⭐ 🌟, sea 🌊, mountain ⛰️ 🏔️, rainbow 🌈, beach 🏖️, island 🏝️, volcano 🌋,
  desert 🏜️, earth 🌏 🌍, rain 🌧️ ☔, snow ❄️ 🌨️, wind 🌬️ 💨, cloud ☁️, sunny ☀️, rainy ☔ 🌧️,
  snowy ⛄ 🌨️, windy 🌬️, cloudy ☁️, hot 🥵, stormy 🌩️ ⛈️, spring 🌷, summer 🏖️, autumn 🍂, winter ☃️,

  book 📖 📕, pen 🖊️ 🖋️, bag 🎒 👜, ruler 📏 📐, scissors ✂️, pencil ✏️, crayon 🖍️, paper 📄,
  notebook 📒 📓, paintbrush 🖌️, clip 📎, ball ⚽ 🏀, kite 🪁, robot 🤖, balloon 🎈, puzzle 🧩, drum 🥁,
  dice 🎲, teddy 🧸, football ⚽, guitar 🎸, read 📖, write ✍️, music 🎵 🎶, maths 🧮 🔢,

  home 🏠 🏡, house 🏠 🏡, bedroom 🛏️, bathroom 🛁, kitchen 🍳, tent ⛺, toilet 🚽, school 🏫, museum 🏛️,
  hospital 🏥, pool 🏊, library 📚, cinema 🎬 🎦, stadium 🏟️, office 🏢, factory 🏭, bank 🏦, money 💵 💰,
  coin 🪙, ambulance 🚑, phone 📱 ☎️, camera 📷 📸, radio 📻, laptop 💻, letter ✉️, email 📧,
  computer 🖥️ 💻, battery 🔋, printer 🖨️,

  eat 🍽️, drink 🥤, sleep 😴 🛌, sing 🎤, draw 🎨, cook 🧑‍🍳, wash 🧼, thank 🙏, hello 👋, clap 👏,
  suitcase 🧳, passport 🛂, ticket 🎫,`

/** For the words that administrators bring. */
const OTHER_WORDS = `
  abacus 🧮, airplane ✈️, alembic ⚗️, alien 👽, amphora 🏺, anchor ⚓, ant 🐜, automobile 🚗, avocado 🥑,
  axe 🪓, backpack 🎒, bacon 🥓, badger 🦡, badminton 🏸, bagel 🥯, banjo 🪕, baseball ⚾, basketball 🏀,
  bat 🦇, bathtub 🛁, bell 🔔, bicycle 🚲, blossom 🌼, blowfish 🐡, boar 🐗, bookmark 🔖, books 📚,
  bouquet 💐, bowling 🎳, brick 🧱, briefcase 💼, broom 🧹, bug 🐛, bullseye 🎯, burrito 🌯, butterfly 🦋,
  calendar 📅, camel 🐪, camping 🏕️, candle 🕯️, candy 🍬, canoe 🛶, chains ⛓️, cherries 🍒, chestnut 🌰,
  chicken 🐔, child 🧒, chipmunk 🐿️, chopsticks 🥢, church ⛪, cityscape 🏙️, clamp 🗜️, clipboard 📋,
  collision 💥, comet ☄️, compass 🧭, construction 🚧, cookie 🍪, cooking 🍳, crab 🦀, cricket 🦗,
  crocodile 🐊, croissant 🥐, crown 👑, cupcake 🧁, custard 🍮, cyclone 🌀, dango 🍡, deer 🦌, dizzy 💫,
  dna 🧬, dolphin 🐬, doughnut 🍩, dove 🕊️, dragon 🐉, droplet 💧, dvd 📀, eagle 🦅, elf 🧝, envelope ✉️,
  ewe 🐑, eyes 👀, fairy 🧚, falafel 🧆, ferry ⛴️, fire 🔥, firecracker 🧨, firefighter 🧑‍🚒,
  fireworks 🎆, flamingo 🦩, flashlight 🔦, fog 🌫️, foggy 🌁, footprints 👣, fountain ⛲, fox 🦊, gear ⚙️,
  genie 🧞, ghost 👻, goat 🐐, goblin 👺, goggles 🥽, gorilla 🦍, grapes 🍇, guard 💂, hammer 🔨,
  hamster 🐹, handbag 👜, handshake 🤝, headphone 🎧, hedgehog 🦔, herb 🌿, hibiscus 🌺, hippopotamus 🦛,
  hole 🕳️, honeybee 🐝, hotel 🏨, houses 🏘️, ice 🧊, jeans 👖, joker 🃏, joystick 🕹️, kaaba 🕋,
  kangaroo 🦘, keyboard ⌨️, kimono 👘, koala 🐨, label 🏷️, lacrosse 🥍, ledger 📒, leopard 🐆, link 🔗,
  lipstick 💄, lizard 🦎, llama 🦙, lobster 🦞, locked 🔒, locomotive 🚂, lollipop 🍭, loudspeaker 📢,
  luggage 🧳, mage 🧙, magnet 🧲, man 👨, mate 🧉, megaphone 📣, melon 🍈, memo 📝, mermaid 🧜‍♀️,
  merman 🧜‍♂️, merperson 🧜, metro 🚇, microbe 🦠, microphone 🎤, microscope 🔬, minibus 🚐, moai 🗿,
  monorail 🚝, mosque 🕌, mosquito 🦟, motorway 🛣️, necktie 👔, newspaper 📰, octopus 🐙, oden 🍢,
  ogre 👹, orangutan 🦧, otter 🦦, owl 🦉, oyster 🦪, package 📦, pager 📟, pancakes 🥞, paperclip 📎,
  parachute 🪂, parrot 🦜, peacock 🦚, peanuts 🥜, penguin 🐧, person 🧑, pick ⛏️, pie 🥧, pill 💊,
  poodle 🐩, popcorn 🍿, postbox 📮, pretzel 🥨, prince 🤴, princess 👸, purse 👛, pushpin 📌, raccoon 🦝,
  ram 🐏, rat 🐀, razor 🪒, receipt 🧾, rhinoceros 🦏, ribbon 🎀, ring 💍, rooster 🐓, rosette 🏵️,
  sailboat ⛵, sake 🍶, sari 🥻, satellite 🛰️, sauropod 🦕, saxophone 🎷, scorpion 🦂, scroll 📜, seat 💺,
  seedling 🌱, selfie 🤳, shamrock ☘️, shark 🦈, shield 🛡️, shortcake 🍰, shorts 🩳, shower 🚿, shrimp 🦐,
  skateboard 🛹, skier ⛷️, skis 🎿, skunk 🦨, sled 🛷, sloth 🦥, snail 🐌, snowboarder 🏂, snowflake ❄️,
  snowman ☃️, soap 🧼, socks 🧦, softball 🥎, spaghetti 🍝, sparkler 🎇, sparkles ✨, speedboat 🚤,
  spider 🕷️, sponge 🧽, squid 🦑, stethoscope 🩺, stopwatch ⏱️, sunglasses 🕶️, sunrise 🌅, sunset 🌇,
  superhero 🦸, supervillain 🦹, sushi 🍣, swan 🦢, synagogue 🕍, syringe 💉, taco 🌮, tangerine 🍊,
  technologist 🧑‍💻, telephone ☎️, telescope 🔭, tennis 🎾, thermometer 🌡️, thread 🧵, toolbox 🧰,
  tornado 🌪️, trackball 🖲️, tram 🚊, trolleybus 🚎, trophy 🏆, trumpet 🎺, tulip 🌷, turkey 🦃,
  turtle 🐢, umbrella ☂️, unicorn 🦄, unlocked 🔓, vampire 🧛, videocassette 📼, violin 🎻, volleyball 🏐,
  waffle 🧇, wastebasket 🗑️, watch ⌚, wedding 💒, wolf 🐺, woman 👩, wrench 🔧, yarn 🧶, zebra 🦓,
  zombie 🧟,`

/**
 * Keys must be in lower case and without spaces, because wordLookupVariants lowers a word before
 * the lookup and an entry is cut at its spaces. A phrase needs an underscore or no gap at all:
 * "ice cream" is also looked up as "ice_cream" and "icecream". Plurals in -s or -es mostly need no
 * entry, since primaryEmojiOf strips endings, but "cherries" would shrink to "cherrie" or "cherri"
 * and so has its own. An exact entry goes before a stem: "books" gives 📚, not the 📖 of "book". If
 * a word stood twice, the later entry would win.
 */
export const WORD_EMOJIS: ReadonlyMap<string, readonly string[]> = new Map(
  (BANK_WORDS + OTHER_WORDS).split(',').flatMap(entry => {
    const [word, ...emojis] = entry.trim().split(' ')
    // The text ends in a comma, so the last piece is empty and is dropped here; otherwise the map
    // would gain an empty key. The comma at the end of BANK_WORDS has a different job: without it
    // "ticket" and "abacus" would run together as one entry, and "abacus" would be lost as a key.
    // flatMap removes the outer array and leaves the pair that Map expects, while as const types
    // it as a pair and not as a loose array. A word without an emoji would be kept with an empty
    // list, which the lookups treat like a word that has no entry.
    return word ? [[word, emojis] as const] : []
  }),
)
