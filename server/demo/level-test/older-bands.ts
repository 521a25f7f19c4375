/**
 * Words for the bands that have no built-in bank. A line is `sub-category | word | a sentence that lacks it`. The other
 * words of its sub-category are the wrong answers, so none of them may fit the sentence.
 */
export const OLDER_BAND_WORDS: Readonly<Record<string, string>> = {
  '7-8': `
    3-1 | whale | The biggest animal in the sea is the ___.
    3-1 | parrot | A ___ is a colourful bird that can talk.
    3-1 | kangaroo | A ___ jumps and carries its baby in a pocket.
    3-1 | spider | A ___ has eight legs and makes a web.
    4-3 | salad | Mix lettuce and tomatoes to make a ___.
    4-3 | cheese | ___ is yellow and made from milk.
    4-3 | soup | Be careful, the ___ in your bowl is very hot to drink.
    4-3 | sandwich | Put an egg between two slices of bread to make a ___.
    7-1 | helicopter | A ___ has no wings but can fly over the town.
    7-1 | taxi | It was raining, so we paid a ___ to drive us home.
    7-1 | ship | The ___ sailed across the sea.
    7-1 | tractor | The farmer works in the field with his ___.`,
  '8-9': `
    10-2 | library | I borrow story books from the ___.
    10-2 | hospital | The doctors at the ___ looked at my broken arm.
    10-2 | cinema | We watched a funny film at the ___.
    10-2 | stadium | Thousands of fans watched the match in the ___.
    8-1 | island | An ___ has water all around it.
    8-1 | desert | It hardly ever rains in the sandy ___.
    8-1 | rainbow | After the rain we saw a ___ in the sky.
    8-1 | volcano | Fire and smoke came out of the ___.`,
  '9-10': `
    1-3 | dentist | I had toothache, so I went to the ___.
    1-3 | journalist | The ___ wrote a story for the newspaper.
    1-3 | waiter | The ___ brought the menu to our table.
    1-3 | engineer | The ___ designed a new bridge.
    2-3 | bored | There was nothing to do all day, so I felt ___.
    2-3 | excited | It is my birthday tomorrow and I am so ___!
    2-3 | frightened | The loud thunder made the little dog hide: it was ___.
    2-3 | thirsty | May I have some water? I am ___.
    9-3 | geography | We learn about rivers and countries in ___.
    9-3 | history | We learn about kings of long ago in ___.
    9-3 | dictionary | Look the new word up in a ___.
    9-3 | timetable | The ___ shows when each lesson starts.`,
  '10-11': `
    7-5 | passport | You must show your ___ at the border.
    7-5 | luggage | My ___ was too heavy, so I took some clothes out.
    7-5 | platform | The train to Ipoh leaves from ___ two.
    7-5 | journey | The ___ to Penang took four hours.
    11-1 | receipt | Keep the ___ to show that you have paid.
    11-1 | discount | Students get a ten per cent ___.
    11-1 | customer | The shop assistant smiled at the next ___.
    11-1 | wallet | He took some money out of his ___.
    12-1 | borrow | May I ___ your pen for a minute?
    12-1 | invite | I want to ___ all my friends to the party.
    12-1 | repair | My bike is broken. Can you ___ it?
    12-1 | arrive | What time does the plane ___ in Kuala Lumpur?`,
  '11-12': `
    8-1 | pollution | Smoke from factories causes air ___.
    8-1 | climate | Malaysia has a hot and wet ___ all year.
    8-1 | wildlife | The park protects tigers, hornbills and other ___.
    8-1 | valley | A river runs through the ___ between the two mountains.
    2-3 | confident | She had practised a lot and felt ___ that she would win.
    2-3 | embarrassed | I went red and felt ___ when I forgot her name.
    2-3 | grateful | I am ___ to you for all your help.
    2-3 | jealous | He was ___ of his sister because she got a bigger present.
    12-1 | improve | Reading every day will ___ your English.
    12-1 | apologise | You should ___ for being late.
    12-1 | persuade | I tried to ___ Dad to buy a puppy.
    12-1 | compare | ___ the two pictures and find the differences.`,
  '12-13': `
    12-4 | download | You can ___ the app for free.
    12-4 | password | Never tell anyone the ___ for your account.
    12-4 | invention | The telephone was an ___ that changed the world.
    12-4 | research | Scientists are doing ___ into cleaner fuels.
    9-3 | scholarship | She won a ___ that pays her school fees.
    9-3 | deadline | The ___ for handing in the essay is Friday.
    9-3 | certificate | At the end of the course he framed his ___.
    9-3 | revision | I did two hours of ___ before the exam.
    2-4 | enormous | The hall was ___: ten thousand people fitted in.
    2-4 | fragile | Carry the glass vase carefully. It is ___.
    2-4 | ancient | These ___ ruins are three thousand years old.
    2-4 | narrow | The lane is too ___ for two cars to pass.`,
  '13-14': `
    12-3 | negotiate | The two firms met to ___ a lower price.
    12-3 | resign | She decided to ___ from her job and travel.
    12-3 | recruit | We are short of staff and must ___ two more teachers.
    12-3 | postpone | We had to ___ the meeting until next week.
    2-3 | reluctant | He was ___ to leave, but in the end he agreed.
    2-3 | relieved | I was ___ to hear that nobody had been hurt.
    2-3 | furious | She was so ___ that she shouted and slammed the door.
    2-3 | homesick | After a month abroad he felt ___ and missed his family.
    8-2 | drought | After a year without rain the ___ had ruined the harvest.
    8-2 | humidity | The high ___ makes the air feel sticky.
    8-2 | forecast | According to the ___, tomorrow will be dry.
    8-2 | blizzard | The ___ buried the road under deep snow.`,
  '14-15': `
    12-1 | exaggerate | Don't ___: the fish wasn't that big.
    12-1 | overcome | She had to ___ her fear of speaking in public.
    12-1 | distinguish | It is hard to ___ one twin from the other.
    12-1 | contribute | Everyone was asked to ___ ten ringgit to the fund.
    12-4 | hypothesis | The experiment was designed to test her ___.
    12-4 | breakthrough | The new vaccine was hailed as a major ___.
    12-4 | surveillance | Cameras keep the building under constant ___.
    12-4 | emissions | Electric buses cut carbon ___.
    12-2 | courteous | The staff were ___ and always held the door for guests.
    12-2 | punctual | He is always ___ and has never kept anyone waiting.
    12-2 | arrogant | It was ___ of him to claim that he never makes mistakes.
    12-2 | modest | She is too ___ to mention her own prizes.`,
  '15-plus': `
    12-1 | alleviate | The medicine should ___ the pain within an hour.
    12-1 | undermine | Constant criticism can ___ a child's confidence.
    12-1 | scrutinise | Auditors will ___ every line of the accounts for errors.
    12-1 | relinquish | The old king refused to ___ his throne to his son.
    12-3 | consensus | After hours of debate the board reached a ___.
    12-3 | incentive | A bonus gives staff an ___ to work harder.
    12-3 | discrepancy | There is a ___ between the two totals: they differ by RM 400.
    12-3 | bureaucracy | Endless forms and needless ___ delayed the permit.
    2-4 | ubiquitous | Smartphones are now ___: you see them everywhere.
    2-4 | obsolete | Computers have made the typewriter ___.
    2-4 | ambiguous | The wording is ___ and can be read in two ways.
    2-4 | meticulous | She is ___ and checks every detail twice.`,
}
