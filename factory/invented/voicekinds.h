/*
 * Holds the vocabulary from which voices are named and filed: the category numbers, a table of
 * kinds for ordinary voices, another for drum voices, and the share of each category in a bank.
 * Category ties them together, as the main field of a kind and as the index into voicesInBank. A
 * name is built by picking a row, then one of its subjects, then optionally one of its attributes.
 * The tables are compile-time constants whose text lies in string literals, so they need no set-up
 * and can be read in any order.
 */
#pragma once

#include <cstdint>
#include <string_view>

namespace Factory::invented {

// The main categories of voices, as the instrument numbers them.
enum Category : std::uint8_t {
    // The numbers run on from 0 without gaps, and voicesInBank relies on that: its first entry, 6,
    // belongs to Piano and its ninth, 12, to Lead, which is 8. A category put in between would
    // move the later ones up by one and pair them with the wrong counts, without a compile error.
    // The rows of the kind tables use the names and would follow by themselves. Being 0, Piano is
    // also what a Category becomes when an initializer leaves it out.
    Piano,
    Keyboard,
    Organ,
    Guitar,
    Bass,
    Strings,
    Brass,
    Woodwind,
    Lead,
    Pad,
    Comp,
    Chromatic,
    // Covers two sorts of voices. The rows in voiceKinds describe struck drums that have a sound
    // of their own, and those in kitKinds describe whole drum voices. The arpeggio code tells them
    // apart: in suits(), a set whose voices field is Percussion matches drum voices only. An
    // ordinary voice of this category can match there only through the otherVoices field of some
    // other set, so comparing the category alone is not enough to recognise a drum voice.
    Percussion,
    SoundEffect,
    MusicalEffect,
    // Sorts by origin rather than by sound: its four kinds use the sounds "Solo Strings", "Plucked
    // Guitar", "Mallet" and "Flute", which also appear under Strings, Guitar, Chromatic and
    // Woodwind. The category therefore can't be worked out from the sound.
    Ethnic,
    // As the last value, 16, it makes 17 categories, and voicesInBank has 17 entries to match.
    // That array takes its length from its initializer, so the compiler does not notice when a
    // category is added here without a count there. Its own count is 1, the smallest, and none of
    // the multi templates uses it.
    Vocoder,
};

// What is filed under one sub-category: how it sounds, if it is no drum voice, and the words of its names. A
// voice is called after a subject alone, or with an attribute in front.
struct VoiceKind {
    // Written with the enumerator's name in each row. Since a plain number does not convert to
    // Category, a row with main and sub swapped fails to compile. Rows of one category stand
    // together in voiceKinds, in the order of the enum.
    Category main;
    // Counts from 0 within its category and goes up by one from row to row, so it means nothing
    // without main: sub 0 is a grand piano under Piano and an upright bass under Bass. Most
    // categories have five, but Bass, Percussion and Ethnic stop at 3 and Vocoder has just 0. Even
    // main and sub together are unique only within one table, as Percussion 0 to 2 occur in both
    // voiceKinds and kitKinds.
    std::uint8_t sub;
    // Names a type of sound that several kinds may share, so it is no key to a row: four of the
    // five Piano rows say "Piano", and "Flute" occurs under both Woodwind and Ethnic. The rows of
    // kitKinds leave it empty with {}. This field and the two after it have the same type, so
    // swapping them in a row compiles and merely yields wrong words.
    std::string_view sound;
    // Several words in one literal, parted by bars with no spaces around them. A hyphen, as in
    // "Laid-back", belongs to the word. Each attribute has to make sense before each subject of
    // the same row, because any pair may meet: adding one word here adds as many possible names as
    // the row has subjects.
    std::string_view attributes;
    // Parted by bars like the attributes, but spaces and "&" are part of a subject: "Grand &
    // Strings" is one. A row offers subjects times attributes plus one different combinations; the
    // first Piano row has 8 subjects and 5 attributes, so 8 * (5 + 1) = 48. Where a list runs over
    // two literals, the compiler joins them as they are, so the bar at the end of the first must
    // stay. Without it, "Taiko Group" and "Oriental Drums" would become a single subject.
    std::string_view subjects;
};

// clang-format off
inline constexpr VoiceKind voiceKinds[] = {
    {Piano, 0, "Piano", "Bright|Mellow|Close|Dark|Wide",
     "Concert Grand|Studio Grand|Chamber Grand|Salon Grand|Parlour Grand|Night Grand|Stage Grand|Old Upright"},
    {Piano, 1, "Layered Piano", "Soft|Slow|Airy",
     "Grand & Strings|Piano & Pad|Piano & Voices|Octave Grand|Piano & Bells"},
    {Piano, 2, "Piano", "Hard|Crisp|Punchy",
     "Pop Piano|House Piano|Rock Grand|Power Grand|Dance Octaves"},
    {Piano, 3, "Piano", "Dusty|Faded|Loose",
     "Saloon Piano|Ragtime|Tack Piano|Felt Upright|Attic Piano"},
    {Piano, 4, "Piano", "Gentle|Late|Rolling",
     "Ballad Hands|Gospel Hands|Broken Chords|Stride Left|Waltz Piano"},

    {Keyboard, 0, "Electric Piano", "Warm|Hollow|Sweet|Smoky|Driven",
     "Tine Piano|Reed Piano|Stage Piano|Phased Tines|Tremolo Tines|Amped Reeds|Soul Keys|Velvet Tines"},
    {Keyboard, 1, "FM Piano", "Glassy|Soft|Wide|Silver|Deep",
     "FM Ballad|FM Tines|Crystal Piano|Digital Keys|FM Chorus|Bell Piano|FM & Pad|Ice Keys"},
    {Keyboard, 2, "Clavi", "Tight|Nasal|Fat|Funky|Biting",
     "Clavi|Wah Clavi|Muted Clavi|Phase Clavi|Harpsichord|Twin Harpsichord|Pulse Clavi|Clavi Amp"},
    {Keyboard, 3, "Synth Keys", "Thin|Round|Detuned|Plastic|Neon",
     "Pulse Keys|Saw Keys|Square Piano|Wire Keys|Poly Keys|Toy Keys|Vector Keys|Sync Keys"},
    {Keyboard, 4, "Electric Piano", "Slow|Laid-back|Deep|Dirty|Late",
     "Tine Groove|Clavi Groove|Soul Comping|Reed Shuffle|Lounge Keys|Broken Tines|Funk Hands|Chill Keys"},

    {Organ, 0, "Tone Wheel", "Clean|Full|Dirty|Jazzy|Slow",
     "Drawbars|All Bars Out|Rotary Organ|Gospel Organ|Click Organ|Rock Drawbars|Late Set Organ|Percussive Bars"},
    {Organ, 1, "Combo Organ", "Cheesy|Reedy|Buzzy|Thin|Sixties",
     "Combo Organ|Garage Organ|Surf Organ|Beach Organ|Transistor Organ|Psych Organ|Beat Organ|Fuzz Combo"},
    {Organ, 2, "Pipe Organ", "Distant|Small|Grand",
     "Principal Chorus|Full Plenum|Flute Stops|Chapel Organ|Reed Stops"},
    {Organ, 3, "Synth Organ", "Hollow|Glass|Digital|Deep|Cold",
     "Sine Organ|House Organ|Garage Bass Organ|Square Organ|Club Organ|Drone Organ|Dub Organ|FM Organ"},
    {Organ, 4, "Tone Wheel", "Slow|Fast|Sunday",
     "Organ Shuffle|Organ Stabs|Gospel Drive|Reggae Bubble|Organ Trio"},

    {Guitar, 0, "Plucked Guitar", "Soft|Close|Bright|Dry|Summer",
     "Nylon Guitar|Steel Guitar|Twelve String|Parlour Guitar|Finger Nylon|Folk Steel|Classical Guitar|Camp Fire"},
    {Guitar, 1, "Clean Guitar", "Warm|Chorused|Spring|Thin|Mellow",
     "Single Coil|Jazz Box|Clean Chorus|Funk Guitar|Tremolo Guitar|Muted Clean|Surf Guitar|Slide Clean"},
    {Guitar, 2, "Driven Guitar", "Hot|Heavy|Screaming|Small|Vintage",
     "Crunch Guitar|Power Chords|Fuzz Guitar|Feedback Lead|Stack Guitar|Blues Drive|Metal Mutes|Octave Fuzz"},
    {Guitar, 3, "Synth Guitar", "Glass|Bent|Wide|Frozen|Phased",
     "Synth Guitar|Pluck Machine|Harmonic Wire|Digital Strings|Ring Guitar|E-Bow Wave|Gated Strings|Wire Harp"},
    {Guitar, 4, "Clean Guitar", "Easy|Sunny|Busy|Tight|Slow",
     "Folk Picking|Funk Strum|Bossa Nylon|Island Strum|Rock Riffer|Country Picker|Ballad Picking|Muted Eighths"},

    {Bass, 0, "Upright Bass", "Big|Woody|Dark|Dry|Old",
     "Upright Bass|Jazz Upright|Slap Upright|Bowed Bass|Walking Bass|Trio Bass|Acoustic Bass|Gut String Bass"},
    {Bass, 1, "Electric Bass", "Round|Growling|Tight|Picked|Warm",
     "Finger Bass|Pick Bass|Slap Bass|Fretless|Flatwound Bass|Muted Bass|Motor Bass|Studio Bass"},
    {Bass, 2, "Synth Bass", "Fat|Rubber|Deep|Acid|Dirty",
     "Saw Bass|Square Bass|Sub Bass|Sync Bass|FM Bass|Reso Bass|Wobble Bass|Pulse Bass"},
    {Bass, 3, "Synth Bass", "Rolling|Nervous|Heavy|Slow|Dry",
     "Octave Runner|Sixteenths Bass|Funk Bassline|Club Bassline|Dub Line|Acid Runner|Disco Octaves|Pump Bass"},

    {Strings, 0, "Solo Strings", "Sweet|Sad|Close|Young|Dark",
     "Violin|Viola|Cello|Fiddle|Solo Double Bass|Chamber Violin|Slow Cello|Expressive Viola"},
    {Strings, 1, "String Ensemble", "Warm|Slow|Silky|Dark|Large",
     "String Section|Chamber Strings|Full Strings|Studio Strings|Quartet|Violas & Cellos|Film Strings|Octave Strings"},
    {Strings, 2, "Pizzicato", "Soft|Big|Crisp",
     "Pizzicato|Spiccato|Staccato Section|Plucked Quartet|Pizz & Bells"},
    {Strings, 3, "Synth Strings", "Analog|Thin|Swirling|Vintage|Frosty",
     "String Machine|Poly Strings|Phase Strings|Saw Strings|Ensemble Wash|Disco Strings|Tape Strings|PWM Strings"},
    {Strings, 4, "String Ensemble", "Fast|Tense|Noble",
     "Ostinato Strings|Staccato Eighths|Baroque Runs|Chase Strings|Pulsing Cellos"},

    {Brass, 0, "Solo Brass", "Warm|Bold|Muted|Distant|Smooth",
     "Trumpet|Trombone|Flugelhorn|French Horn|Tuba|Cornet|Harmon Mute|Jazz Trumpet"},
    {Brass, 1, "Brass Section", "Tight|Big|Punchy|Hot|Dry",
     "Brass Section|Pop Horns|Big Band|Funk Horns|Trombones|Trumpet Trio|Swell Brass|Fall Brass"},
    {Brass, 2, "Brass Section", "Royal|Dark|Broad",
     "Horn Choir|Fanfare|Symphonic Brass|Low Brass|Epic Horns"},
    {Brass, 3, "Synth Brass", "Fat|Bright|Slow|Analog|Glassy",
     "Synth Brass|Poly Brass|Saw Brass|Soft Brass|Jump Brass|Eighties Horns|Octave Brass|Sweep Brass"},
    {Brass, 4, "Brass Section", "Fast|Funky|Proud",
     "Horn Stabs|Soul Horns|Ska Horns|Brass Riffs|Shout Chorus"},

    {Woodwind, 0, "Saxophone", "Breathy|Smoky|Growling|Cool|Sweet",
     "Tenor Sax|Alto Sax|Soprano Sax|Baritone Sax|Sax Section|Ballad Tenor|Subtone Sax|Honk Sax"},
    {Woodwind, 1, "Flute", "Airy|Soft|Pure|Silver|Gentle",
     "Concert Flute|Alto Flute|Piccolo|Jazz Flute|Flute Duo|Bass Flute|Baroque Flute"},
    {Woodwind, 2, "Reeds", "Mellow|Dark|Dry|Gentle|Woody",
     "Clarinet|Oboe|Bassoon|English Horn|Bass Clarinet|Wind Quintet|Reed Trio|Chalumeau"},
    {Woodwind, 3, "Flute", "Thin|Lonely|Old|Hollow|Bent",
     "Recorder|Blown Bottle|Harmonica|Accordion|Musette|Tin Whistle|Melodica|Ocarina"},
    {Woodwind, 4, "Saxophone", "Slow|Busy|Late",
     "Sax Riffs|Flute Runs|Bop Tenor|Clarinet Swing|Reed Comping"},

    {Lead, 0, "Analog Lead", "Fat|Sharp|Creamy|Simple|Wild",
     "Saw Lead|Square Lead|Twin Saw|Mono Lead|Glide Lead|Sync Lead|Portamento|Pulse Lead"},
    {Lead, 1, "Digital Lead", "Icy|Metal|Hollow|Laser|Clear",
     "FM Lead|Vector Lead|Formant Lead|Bit Lead|Ring Lead|Sine Lead|Chrome Lead|Wave Lead"},
    {Lead, 2, "Analog Lead", "Lazy|High|Gritty|West|Slick",
     "Whine Lead|Worm Lead|Sine Whistle|Block Lead|Cruise Lead|Street Lead|Bounce Lead|Low Rider Lead"},
    {Lead, 3, "Dance Lead", "Big|Hyper|Hard|Euro|Sunrise",
     "Super Saws|Trance Lead|Rave Lead|Anthem Lead|Siren Lead|Festival Lead|Gate Lead|Pluck Lead"},
    {Lead, 4, "Dance Lead", "Fast|Endless|Acid|Neon|Rising",
     "Run Away|Night Drive|Sixteen Steps|Spiral|Laser Steps|Chaser|Ladder|Pinball"},

    {Pad, 0, "Warm Pad", "Slow|Deep|Thick|Soft|Drifting",
     "Saw Pad|Poly Pad|PWM Pad|Sweep Pad|Analog Bed|Twin Pad|Low Pass Pad|Vintage Pad"},
    {Pad, 1, "Warm Pad", "Golden|Calm|Velvet|Wide|Amber",
     "Warm Bed|Blanket|Evening Pad|Wool Pad|Hearth|Slow Tide|Honey Pad|Soft Horizon"},
    {Pad, 2, "Bright Pad", "Silver|Glass|Open|High|Frozen",
     "Shimmer|Morning Light|Ice Pad|Crystal Air|Halo|Polar Pad|Glitter Pad|Open Sky"},
    {Pad, 3, "Choir", "Distant|Holy|Soft|Dark|Breathy",
     "Aah Choir|Ooh Choir|Boys Choir|Chapel Voices|Vox Pad|Mixed Choir|Whisper Choir|Gregorian"},
    {Pad, 4, "Bright Pad", "Slow|Moving|Pulsing|Breathing|Lost",
     "Gated Pad|Step Pad|Tide Machine|Filter Steps|Clock Pad|Wave Field|Night Pulse|Orbit"},

    {Comp, 0, "Synth Comp", "Fat|Short|Round|Funky|Snappy",
     "Saw Comp|Square Comp|Poly Stab|Analog Comp|Filter Comp|Pulse Comp|Brassy Comp|Unison Comp"},
    {Comp, 1, "Synth Comp", "Hard|Cold|Clean|Pixel|Bright",
     "FM Comp|Digi Stab|Vector Comp|Glass Comp|Metal Comp|Chip Comp|Wave Comp|Wire Comp"},
    {Comp, 2, "Fading Comp", "Slow|Gentle|Dim|Long|Misty",
     "Fade Keys|Fade Saw|Dusk Comp|Rise & Fade|Breath Comp|Swell Keys|Vanishing|Afterglow"},
    {Comp, 3, "Synth Comp", "Catchy|Big|Club|Retro|Summer",
     "Hook Stab|Minor Stab|Chord Hook|Rave Stab|Pop Hook|House Chord|Brass Hook|Detroit Stab"},
    {Comp, 4, "Synth Comp", "Running|Nervous|Smooth|Static|Broken",
     "Steps|Circuit|Sequencer|Pattern Box|Patchwork|Motorway|Relay|Metro Line"},

    {Chromatic, 0, "Mallet", "Soft|Wooden|Dry|Warm|Tiny",
     "Vibraphone|Marimba|Xylophone|Glockenspiel|Celesta|Balafon|Bass Marimba|Music Box"},
    {Chromatic, 1, "Bell", "Far|Small|Old",
     "Tubular Bells|Church Bells|Hand Bells|Carillon|Wind Chimes"},
    {Chromatic, 2, "Bell", "Icy|Space|Silver",
     "FM Bell|Digital Bell|Ring Bell|Star Bell|Glass Bell"},
    {Chromatic, 3, "Mallet", "Deep|Tuned|Dry",
     "Steel Drum|Timpani|Log Drum|Roto Toms|Slit Drum"},
    {Chromatic, 4, "Mallet", "Slow|Swinging|Busy",
     "Minimal Mallets|Vibes Comping|Clockwork|Rain Mallets|Gamelan Steps"},

    {Percussion, 0, "Struck Drum", "Big|Tight|Room",
     "Tuned Toms|Snare Ensemble|Kick & Toms|March Drums|Stick Hits"},
    {Percussion, 1, "Struck Drum", "Dry|Latin|Warm",
     "Hand Drums|Shaker Set|Conga Keys|Bongo Keys|Wood & Metal"},
    {Percussion, 2, "Struck Drum", "Electro|Cheap|Noisy",
     "Synth Toms|Zap Drum|Noise Snare|Blip Drum|Machine Claps"},
    {Percussion, 3, "Struck Drum", "Slow|Fast|Loose",
     "Loop Kit|Street Beat|Percussion Loop|Tribal Steps|Break Machine"},

    {SoundEffect, 0, "Effect", "Strange|Long|Low",
     "Fly By|Spinning Metal|Passing Train|Helicopter|Falling Down"},
    {SoundEffect, 1, "Effect", "Empty|Dark|Quiet",
     "Cave|Engine Room|Subway|Radio Static|Under The Ice"},
    {SoundEffect, 2, "Effect", "Far|Heavy|Night",
     "Thunder|Rain Forest|Sea Shore|Desert Wind|River"},
    {SoundEffect, 3, "Effect", "Broken|Old|Alien",
     "Laser Fight|Robot Talk|Warp Drive|Star Port|Transmission"},
    {SoundEffect, 4, "Effect", "Slow|Mad|Rusty",
     "Machine Hall|Data Stream|Alarm Clock|Glitch Garden|Assembly Line"},

    {MusicalEffect, 0, "Moving Effect", "Slow|Deep|Restless|Wide|Dusty",
     "Rotor|Wind Wheel|Drift|Turbine|Ghost Train|Pendulum|Clouds|Kaleidoscope"},
    {MusicalEffect, 1, "Moving Effect", "Cold|Endless|Blue",
     "Deep Space|Sleepwalk|Lost Signal|Northern Light|Underwater"},
    {MusicalEffect, 2, "Moving Effect", "Rising|Long|Resonant",
     "Filter Sweep|Noise Sweep|Phase Sweep|Down Sweep|Comb Sweep"},
    {MusicalEffect, 3, "Hit", "Big|Dirty|Short",
     "Orchestra Hit|Stab Hit|Impact|Reverse Hit|Boom"},
    {MusicalEffect, 4, "Moving Effect", "Hidden|Evil|Dancing",
     "Clock Tower|Ritual|Sonar|Morse Code|Ice Machine"},

    {Ethnic, 0, "Solo Strings", "Old|Crying|Nomad|Lone|Far",
     "Erhu|Kemenche|Sarangi|Hurdy-Gurdy|Horsehead Fiddle"},
    {Ethnic, 1, "Plucked Guitar", "Dry|Desert|Bright",
     "Sitar|Koto|Shamisen|Oud|Banjo"},
    {Ethnic, 2, "Mallet", "Village|Soft|Festive",
     "Santur|Dulcimer|Kalimba|Gamelan|Cimbalom"},
    {Ethnic, 3, "Flute", "Mountain|Sad|Holy",
     "Shakuhachi|Pan Flute|Duduk|Bagpipe|Didgeridoo"},

    {Vocoder, 0, "Vocoder", "Deep|Choir|Metal",
     "Vocoder|Robot Voice|Talking Saws|Speech Machine|Vocoder Pad"},
};

// How many voices of each category a preset bank or a user's bank holds: 128.
inline constexpr std::uint8_t voicesInBank[] = {6, 10, 8, 10, 10, 8, 8, 8, 12, 11, 10, 6, 4, 5, 6, 5, 1};

// What the drum voices are.
inline constexpr VoiceKind kitKinds[] = {
    {Percussion, 0, {}, "Dry|Room|Big",
     "Studio Kit|Rock Kit|Jazz Kit|Funk Kit|Brush Kit|Soul Kit|Garage Kit|Arena Kit|Vintage Kit|Indie Kit|Pop Kit"},
    {Percussion, 1, {}, "Soft|Loud|Wide",
     "Latin Perc|African Drums|Orchestra Drums|World Perc|Samba School|Marching Band|Taiko Group|"
     "Oriental Drums|Street Drums|Cajon Circle"},
    {Percussion, 2, {}, "Dirty|Clean|Deep",
     "Electro Kit|House Kit|Hip Hop Kit|Techno Kit|Trance Kit|Lo-Fi Kit|Dub Kit|Break Kit|Chip Kit|Glitch Kit|"
     "Disco Kit"},
};
// clang-format on

} // namespace Factory::invented
