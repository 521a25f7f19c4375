/**
 * The words of the built-in banks, in the order of the categories. Within a sub-category no two may sound alike or
 * share a picture, since they are each other's wrong answers. A question's id is its word's place in the list.
 */
import type { WordList } from './word-questions'

/**
 * A row holds a sub-category, its words parted by blanks, and one question that they share. That
 * question alone can't tell "cat" from "dog". The rows hold 99 words, the same as declaredWords,
 * which has to be kept in step by hand. Since ids follow the place in the list, a word put in the
 * middle moves all later ones: "sea" is the 80th word, and one more before it would make it the
 * 81st. The revision is typed by hand too and doesn't change with the rows.
 */
const BELOW_FIVE: WordList = {
  idPrefix: 'prea1',
  revision: 9,
  poolCap: 200,
  declaredWords: 99,
  // prettier-ignore
  subNames: {
    '1-3': '常见职业', '2-1': '五官肢体', '2-2': '颜色', '3-1': '小动物', '4-3': '主食点心', '5-2': '时段', '6-1': '家居用品',
    '6-2': '衣物鞋帽', '7-3': '行走动作', '8-2': '天气', '8-3': '景物', '10-1': '居家空间', '11-1': '电子用品', '12-1': '日常动作',
  },
  lines: `
    1-1  | mum dad baby | Who is this?
    1-2  | teacher* friend* girl | Who is this?
    1-3  | farmer* doctor chef | Who is this?
    1-4  | worker pilot artist | Who is this?
    2-1  | eye ear nose mouth hand | What part of the body is this?
    2-2  | red blue green yellow | What colour is this?
    2-3  | happy sad angry | How does this face feel?
    3-1  | cat dog fish bird | What animal is this?
    3-2  | tree flower grass | What's this?
    4-1  | apple banana orange pear grape | What fruit is this?
    4-2  | carrot tomato corn | What's this?
    4-3  | rice bread egg cake | What's this?
    4-4  | water milk juice tea | What drink is this?
    5-1  | one two three four five | What number is this?
    5-2  | day* night evening | What time of day is it?
    6-1  | bed desk* cup spoon | What's this?
    6-2  | hat shoe sock | What's this?
    7-1  | car bus bike train | What's this?
    7-2  | up* down* under* | Where is the ball?
    7-3  | walk* run* swim | What can you do?
    8-1  | sun moon star | What's this?
    8-2  | rain snow wind cloud | What's this?
    8-3  | sea | What's this?
    9-1  | book pen bag ruler | What's this?
    9-2  | ball kite block* | What's this?
    10-1 | room* home | What place is this?
    10-2 | park* zoo* garden* school | What place is this?
    11-1 | tablet* phone camera | What's this?
    12-1 | eat* drink* sleep | What can you do?`,
}

/**
 * Sub-category numbers are read within their own list: 5-2 holds times of day in BELOW_FIVE but
 * units of measure here, so a row can't move between lists by its number alone. Words may recur
 * across lists, as "milk" and "teacher" do. Seven sub-categories, such as 4-5 with "salt", hold a
 * single word and so have no neighbour to serve as a wrong answer. The prefix "prea1" of the first
 * list also begins "prea1adv" and "prea1a1", so a startsWith test for it would match all three
 * lists.
 */
const FIVE_TO_SIX: WordList = {
  idPrefix: 'prea1adv',
  revision: 3,
  poolCap: 300,
  declaredWords: 124,
  subNames: { '12-3': '科技常识' },
  lines: `
    1-1  | grandma grandpa mother father | Who is this?
    1-2  | boy teacher classmate | Who is this?
    1-3  | fireman singer doctor policeman | What job is this?
    1-4  | astronaut scientist builder | What job is this?
    2-1  | tooth foot leg arm tongue finger | What part of the body is this?
    2-2  | black white purple brown | What colour is this?
    2-3  | scared tired sick cold | How does this face feel?
    3-1  | rabbit duck pig monkey lion panda | What animal is this?
    3-2  | leaf rose cactus sunflower | What's this?
    4-1  | peach lemon mango cherry watermelon strawberry | What fruit is this?
    4-2  | onion potato pepper cucumber | What vegetable is this?
    4-3  | biscuit dumpling noodles pizza | What food is this?
    4-4  | coffee cola milk | What drink is this?
    4-5  | salt | What's this?
    5-1  | six seven eight nine ten | What number is this?
    5-2  | kilo metre | What do we measure this in?
    5-3  | week clock birthday | What's this?
    6-1  | chair door sofa bowl basket | What's this?
    6-2  | dress coat scarf gloves | What can you wear?
    7-1  | motorcycle plane boat taxi truck | What's this?
    7-2  | left right | Which way is it?
    7-3  | station bridge | What place is this?
    7-4  | climb skate | What can you do?
    7-5  | stop | What do you say?
    8-1  | mountain rainbow beach | What's this?
    8-2  | sunny rainy snowy windy cloudy hot stormy | What's the weather like?
    9-1  | scissors pencil crayon paper notebook | What's this?
    9-2  | robot balloon puzzle drum | What's this?
    10-1 | bedroom bathroom kitchen | What place is this?
    10-2 | museum hospital pool | What place is this?
    10-3 | office | What place is this?
    11-1 | money | What's this?
    11-2 | bank | What place is this?
    11-3 | radio laptop letter | What's this?
    12-1 | sing draw cook | What can you do?
    12-2 | thank | What do you say?
    12-3 | battery | What's this?`,
}

/**
 * Here each word has a row of its own, with its own question and a fourth cell for the answer
 * sentence, so the sub-category is repeated from row to row. As neighbours in a sub-category are
 * each other's wrong answers, a question should fit one of them alone: "Which animal has a very
 * long neck?" picks the giraffe from the ten animals of 3-1. A new word may therefore call for a
 * change to the questions around it. The answer uses the word itself, as "It is a giraffe." does,
 * so both cells change when a word is replaced.
 */
const SIX_TO_SEVEN: WordList = {
  idPrefix: 'prea1a1',
  revision: 3,
  poolCap: 450,
  declaredWords: 141,
  countsInSubNames: true,
  lines: `
    1-1  | brother | This boy has the same parents as you. Who is he? | He is my brother.
    1-1  | sister | This girl has the same parents as you. Who is she? | She is my sister.
    1-1  | family | Mum, Dad and you: what are you together? | We are a family.
    1-1  | grandmother | Who is your mother's mother? | She is my grandmother.
    1-2  | student | Who learns at school? | A student does.
    1-2  | teacher | Who helps you learn in class? | My teacher does.
    1-3  | farmer* | Who grows our food? | A farmer does.
    1-3  | nurse | Who helps the doctor? | A nurse does.
    1-3  | dancer | Who moves to the music? | A dancer does.
    1-4  | mechanic | Who mends cars? | A mechanic does.
    1-4  | detective | Who looks for clues? | A detective does.
    1-4  | pilot | Who flies a plane? | A pilot does.
    2-1  | thumb | Which finger is short and thick? | It is my thumb.
    2-1  | face | Where are your eyes and nose? | They are on my face.
    2-1  | heart | What beats in your chest? | My heart does.
    2-1  | bone | What is hard and white inside your arm? | It is a bone.
    2-1  | brain | What do you think with? | I think with my brain.
    2-1  | lips | What do you kiss with? | I kiss with my lips.
    2-2  | red | What colour is a strawberry? | It is red.
    2-2  | green | What colour is the grass? | It is green.
    2-2  | purple | What colour do red and blue make? | They make purple.
    2-2  | black | What colour is the sky at night? | It is black.
    2-3  | surprised | Wow, a present! How do you feel? | I am surprised.
    3-1  | elephant | Which big animal has a long nose? | It is an elephant.
    3-1  | tiger | Which big cat has stripes? | It is a tiger.
    3-1  | horse | Which animal can you ride? | I can ride a horse.
    3-1  | cow | Which animal says moo? | A cow does.
    3-1  | sheep | Which animal gives us wool? | A sheep does.
    3-1  | frog | Which green animal jumps in the pond? | It is a frog.
    3-1  | bear | Which big animal loves honey? | It is a bear.
    3-1  | snake | Which long animal has no legs? | It is a snake.
    3-1  | giraffe | Which animal has a very long neck? | It is a giraffe.
    3-1  | mouse | Which small animal likes cheese? | It is a mouse.
    3-2  | trunk* | What is the thick part of a tree? | It is the trunk.
    3-2  | grass* | What do cows eat? | They eat grass.
    3-2  | mushroom | What grows like a little umbrella? | It is a mushroom.
    3-2  | bamboo | What do pandas eat? | They eat bamboo.
    4-1  | durian* | Which fruit has spikes and a strong smell? | It is a durian.
    4-1  | starfruit* | Which fruit looks like a star? | It is a starfruit.
    4-1  | pineapple | Which fruit wears a green crown? | It is a pineapple.
    4-1  | coconut | Which fruit is brown outside and white inside? | It is a coconut.
    4-1  | kiwi | Which small fruit is green with black seeds? | It is a kiwi.
    4-2  | broccoli | Which vegetable looks like a little tree? | It is broccoli.
    4-2  | garlic | Which white vegetable has a strong smell? | It is garlic.
    4-2  | eggplant | Which vegetable is long and purple? | It is an eggplant.
    4-2  | onion* | Which vegetable makes you cry? | An onion does.
    4-3  | hamburger | What has meat in a round bun? | It is a hamburger.
    4-3  | sandwich | What do you make with two slices of bread? | I make a sandwich.
    4-3  | chocolate | What is brown and sweet? | It is chocolate.
    4-3  | cheese | What is yellow and made from milk? | It is cheese.
    4-3  | soup | What do you eat hot with a spoon? | I eat soup.
    4-4  | juice | Which drink is made from fruit? | It is juice.
    4-4  | tea | Which hot drink is made from leaves? | It is tea.
    4-4  | water | Which drink has no colour? | It is water.
    4-5  | honey | What do bees make? | They make honey.
    4-5  | butter | What do you spread on bread? | I spread butter.
    4-5  | chilli | What makes food very hot? | A chilli does.
    5-1  | zero | Which number comes before one? | It is zero.
    5-1  | ten | How many fingers have you got? | I have got ten.
    5-1  | hundred | What is ten times ten? | It is a hundred.
    5-2  | kilo* | How heavy is this? | It is one kilo.
    5-2  | metre* | How long is this? | It is one metre.
    5-2  | degree | What does a thermometer count? | It counts each degree.
    5-3  | week* | What has seven days? | A week has.
    5-3  | night* | When can you see the stars? | I see them at night.
    5-3  | morning | When does the sun come up? | It comes up in the morning.
    6-1  | key | What opens the door? | A key does.
    6-1  | window | What lets the light into a room? | A window does.
    6-1  | mirror | Where can you see yourself? | I see myself in the mirror.
    6-1  | cup* | What do you drink tea from? | I drink it from a cup.
    6-1  | television | Where do you watch cartoons? | I watch them on television.
    6-2  | shirt | What do you wear on your top half? | I wear a shirt.
    6-2  | trousers | What keeps your legs warm? | My trousers do.
    6-2  | watch | What tells you the time on your arm? | My watch does.
    6-2  | glasses | What helps people see better? | Glasses do.
    7-1  | helicopter | What can fly straight up? | A helicopter can.
    7-1  | ship | What carries people over the sea? | A ship does.
    7-1  | tractor | What does a farmer drive? | A farmer drives a tractor.
    7-1  | rocket | What flies to the moon? | A rocket does.
    7-2  | beside* | Look at the box. Where is the ball? | It is beside the box.
    7-2  | under* | Look at the table. Where is the ball? | It is under the table.
    7-2  | left | Which way does the arrow point? | It points left.
    7-3  | station* | Where do you catch a train? | I catch it at the station.
    7-3  | castle | Where does a king live? | He lives in a castle.
    7-3  | tower | Which building is tall and thin? | It is a tower.
    7-4  | climb* | How do you get up a wall? | I climb it.
    7-4  | skate* | What do you do on the ice? | I skate.
    7-4  | ride | What do you do with a bike? | I ride it.
    7-5  | way* | You are lost. What do you ask for? | I ask for the way.
    7-5  | stop* | What do you do at a red light? | I stop.
    7-5  | map | What shows you all the streets? | A map does.
    8-1  | island | Which land has water all around it? | It is an island.
    8-1  | volcano | Which mountain has fire inside? | It is a volcano.
    8-1  | desert | Which place is hot, dry and sandy? | It is a desert.
    8-1  | earth | Which planet do we live on? | We live on the earth.
    8-2  | spring | When do the flowers come out? | They come out in spring.
    8-2  | summer | Which season is the hottest? | It is summer.
    8-2  | autumn | When do the leaves fall? | They fall in autumn.
    8-2  | winter | When can you make a snowman? | I can make one in winter.
    9-1  | scissors* | What do you cut paper with? | I cut it with scissors.
    9-1  | paintbrush | What do you paint with? | I paint with a paintbrush.
    9-1  | clip | What holds your papers together? | A clip does.
    9-2  | dice | What do you roll in a board game? | I roll the dice.
    9-2  | teddy | Which soft toy sleeps in your bed? | My teddy does.
    9-2  | football | What do you kick into the goal? | I kick a football.
    9-2  | guitar | What has six strings? | A guitar has.
    9-3  | read | What do you do with a book? | I read it.
    9-3  | write | What do you do with a pen? | I write.
    9-3  | music | In which lesson do you sing songs? | I sing in music.
    9-3  | maths | In which lesson do you add numbers? | I add them in maths.
    10-1 | house | What has walls, a door and a roof? | A house has.
    10-1 | tent | Where do you sleep when you go camping? | I sleep in a tent.
    10-1 | toilet | What do you flush in the bathroom? | I flush the toilet.
    10-2 | museum* | Where can you see very old things? | I see them in a museum.
    10-2 | library | Where can you borrow books? | I borrow them at the library.
    10-2 | cinema | Where do you watch a film? | I watch it at the cinema.
    10-2 | stadium | Where do you watch a big match? | I watch it at the stadium.
    10-3 | office* | Where do people work at desks? | They work in an office.
    10-3 | factory | Where are cars made? | They are made in a factory.
    10-3 | bank | Where do people keep their money? | They keep it in a bank.
    11-1 | market* | Where do you buy fresh fruit? | I buy it at the market.
    11-1 | cashier* | Who takes your money in a shop? | The cashier does.
    11-1 | basket* | What do you carry your shopping in? | I carry it in a basket.
    11-1 | coin | Which money is small and round? | It is a coin.
    11-2 | postman* | Who brings the letters? | The postman does.
    11-2 | vet* | Who helps sick animals? | A vet does.
    11-2 | ambulance | What takes people to hospital? | An ambulance does.
    11-3 | radio* | What plays music and news but has no picture? | It is a radio.
    11-3 | phone | What do you call Grandma with? | I call her with a phone.
    11-3 | email | Which letter do you send by computer? | I send an email.
    12-1 | sing* | What do you do with a song? | I sing it.
    12-1 | draw* | What do you do with crayons? | I draw.
    12-1 | cook* | What do you do in the kitchen? | I cook.
    12-1 | wash | What do you do with soap? | I wash.
    12-2 | thank* | A friend gives you a present. What do you do? | I thank my friend.
    12-2 | hello | What do you say when you meet someone? | I say hello.
    12-2 | clap | What do you do after a good show? | I clap.
    12-4 | laptop* | Which computer can you fold and carry? | It is a laptop.
    12-4 | battery* | What gives a toy its power? | A battery does.
    12-4 | printer | What puts words and pictures on paper? | A printer does.`,
}

/**
 * The keys have to equal the ageKey of a band in CEFR_BAND_TABLE, because bankOf looks a list up
 * by it. The type takes any string as a key, so a misspelled one compiles, and its band then
 * silently gets an empty bank. A band that isn't here, such as "7-8", takes that same path: no
 * list, no questions, a poolSize of 0. Adding an entry is enough to give a band built-in
 * questions, and from then on the list's poolCap counts instead of the band's.
 */
export const BANK_WORD_LISTS: Readonly<Record<string, WordList>> = {
  '5-below': BELOW_FIVE,
  '5-6': FIVE_TO_SIX,
  '6-7': SIX_TO_SEVEN,
}
