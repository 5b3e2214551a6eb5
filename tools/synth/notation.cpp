/*
 * Turns the written form of chords and tracks into notes with start, length and height. The chords
 * are read first, since numbered tones are looked up in them and their end tells how far a track
 * repeats. A Reader then takes the track's words in order and carries the last written duration
 * along. The track's syllables are dealt out at the end, when the number of notes is known. Text
 * that is refused raises a FormatException that quotes it.
 */
#include "tools/synth/notation.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <sstream>

#include "engine/core/exception.h"

namespace synth {

namespace {

constexpr double beatsInBar = 4;

[[noreturn]] void Refuse(std::string_view what, std::string_view text)
{
    throw engine::FormatException(std::string(what) + ": \"" + std::string(text) + "\"");
}

std::vector<std::string> Words(const std::string& text)
{
    std::istringstream stream(text);
    std::vector<std::string> words;
    for (std::string word; stream >> word;) {
        // Bar lines are for the eye. A "|" is dropped where it stands alone; glued to a note it
        // stays part of the word.
        if (word != "|") words.push_back(word);
    }
    return words;
}

double Number(const std::string& text)  // "2", "0.5", "1/3"
{
    std::istringstream stream(text);
    double value = 0, below = 1;
    char line = '/';
    stream >> value;
    // A plain number reaches the end of the stream at the first read, so the divisor stays 1. For
    // "1/3" this reads the slash and the 3. Whatever is left over after that is refused below.
    if (stream && !stream.eof()) stream >> line >> below;
    if (!stream || !stream.eof() || line != '/' || below == 0) Refuse("no number", text);
    return value / below;
}

// Takes a tone's letter and sign off the front: "Bb7" gives 10 and leaves "7".
int TakeLetter(std::string_view& text)
{
    // The place in this string is the number of semitones above C, with blanks for the black keys:
    // E is at 4, F at 5, B at 11. A blank in the text has to be caught first, because find would
    // take it for a tone.
    static constexpr std::string_view letters = "C D EF G A B";
    const auto place = text.empty() || text[0] == ' ' ? std::string_view::npos : letters.find(text[0]);
    if (place == std::string_view::npos) Refuse("no tone", text);
    text.remove_prefix(1);
    int tone = static_cast<int>(place);
    for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) tone += text[0] == '#' ? 1 : -1;
    // Wraps at the octave: Cb is -1 and becomes 11, B# is 12 and becomes 0.
    return (tone + 12) % 12;
}

struct Chord {
    double end = 0;
    int bass = 0;
    std::vector<int> tones;  // from G3 on, rising
};

std::vector<Chord> ReadChords(const std::string& text)
{
    // The root of a major seventh lies in the bass alone: close to its seventh it would rub.
    static const std::map<std::string_view, std::vector<int>> kinds = {
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}}, {"maj7", {2, 4, 7, 11}},
        {"m7", {0, 3, 7, 10}}, {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}}, {"add9", {0, 2, 4, 7}},
        {"sus4", {0, 5, 7}},   {"sus2", {0, 2, 7}},      {"dim", {0, 3, 6}},   {"m9", {2, 3, 7, 10}},
        {"9", {2, 4, 7, 10}},  {"7sus4", {0, 5, 7, 10}}, {"aug", {0, 4, 8}},
    };
    std::vector<Chord> chords;
    double at = 0, beats = beatsInBar;
    for (const std::string& word : Words(text)) {
        const auto colon = word.find(':');
        // A written duration also holds for the chords after it; until the first one, each chord
        // lasts a bar.
        if (colon != std::string::npos) beats = Number(word.substr(colon + 1));
        std::string_view name = std::string_view(word).substr(0, colon);

        // The letter and its signs must come off first: what is left up to the slash is the key
        // into kinds, so "Bb7/D" looks up "7".
        const int root = TakeLetter(name);
        const auto slash = name.find('/');
        const auto kind = kinds.find(name.substr(0, slash));
        if (kind == kinds.end()) Refuse("no chord", word);
        int bass = root;
        if (slash != std::string_view::npos) {
            name.remove_prefix(slash + 1);
            bass = TakeLetter(name);
        }

        Chord& chord = chords.emplace_back();
        // The end is enough, as a chord begins where the one before it ends.
        chord.end = at += beats;
        // Brings the bass into 40 to 51 whatever the root: A is 9, and 9 - 4 + 12 = 17 leaves 5,
        // which gives 45.
        chord.bass = 40 + (bass - 40 % 12 + 12) % 12;  // E2 to Eb3
        // Folds each tone into 55 to 66, so that chords lie close together. The F of a G7 is 7 +
        // 10 - 7 + 24 = 34, which leaves 10 and gives 65. Folding upsets the order, hence the
        // sort.
        for (const int step : kind->second) chord.tones.push_back(55 + (root + step - 55 % 12 + 24) % 12);
        std::ranges::sort(chord.tones);
    }
    return chords;
}

// Reads words one after the other; beats is the state that passes from each word to the next.
struct Reader {
    const std::vector<Chord>& chords;
    int shift;
    double beats = 1;

    float Tone(std::string_view text, double at) const
    {
        if (text.empty()) Refuse("no tone", text);
        if (!std::isdigit(static_cast<unsigned char>(text[0]))) {
            const int letter = TakeLetter(text);
            if (text.size() != 1 || !std::isdigit(static_cast<unsigned char>(text[0]))) Refuse("no octave", text);
            // C4 is 12 * (4 + 1) + 0 = 60, before the shift.
            return static_cast<float>(12 * (text[0] - '0' + 1) + letter + shift);
        }
        // Finds the first chord that ends after this time. The margin lets a tone right at a
        // change take the new chord even if the summed beats are off by a rounding error.
        const auto chord = std::ranges::find_if(chords, [at](const Chord& c) { return at < c.end - 1e-6; });
        if (chord == chords.end()) Refuse("no chord for the tone", text);
        const int number = static_cast<int>(Number(std::string(text)));
        if (number == 0) return static_cast<float>(chord->bass + shift);
        const int count = static_cast<int>(chord->tones.size());
        // Numbers beyond the chord's tones go on an octave higher: with three tones, 5 takes the
        // one at index 4 % 3 = 1 and adds 4 / 3 * 12 = 12 semitones.
        return static_cast<float>(chord->tones[(number - 1) % count] + (number - 1) / count * 12 + shift);
    }

    // Adds the notes of one word and yields how long it lasts.
    double Read(std::string word, double at, std::vector<Note>& notes)
    {
        const std::string whole = word;
        // Cuts the word at the mark and yields what stood behind it, so the calls have to go from
        // the last mark to the first: "C4=tao:2*0.5" loses "*0.5", then ":2", then "=tao". With
        // the strength before the duration, Number gets "0.5:2" and refuses it.
        const auto takeEnd = [&](char mark, std::string otherwise) {
            const auto place = word.find(mark);
            if (place == std::string::npos) return otherwise;
            const std::string end = word.substr(place + 1);
            word.resize(place);
            return end;
        };
        const auto strength = static_cast<float>(Number(takeEnd('*', "1")));
        // Asks the whole word for the colon, so that one with nothing behind it is refused by
        // Number and not taken for a missing duration.
        if (const std::string length = takeEnd(':', ""); whole.find(':') != std::string::npos) beats = Number(length);
        if (beats <= 0) Refuse("no length", whole);
        const std::string syllable = takeEnd('=', "");
        // The duration has been taken by now, so "-:2" sets the length of the words after it too.
        if (word == "-") return beats;

        // The <= lets an empty part behind a last "+" come up once more, so that Tone refuses
        // "C4+".
        for (std::size_t start = 0; start <= word.size();) {
            const std::size_t end = std::min(word.find('+', start), word.size());
            const std::string part = word.substr(start, end - start);
            start = end + 1;
            const auto arrow = part.find('>');
            Note& note = notes.emplace_back();
            note.start = at;
            note.beats = beats;
            note.from = Tone(std::string_view(part).substr(0, arrow), at);
            note.to = arrow == std::string::npos ? note.from : Tone(std::string_view(part).substr(arrow + 1), at);
            note.strength = strength;
            note.syllable = syllable;
            // Must come last: it may add notes, after which the reference to this one may no
            // longer hold. A glide has its two heights fixed and stays as it is.
            if (arrow == std::string::npos) FollowChords(part, notes);
        }
        return beats;
    }

    // A tone of the chord that is held while the chord changes moves with it, unless it ends soon after.
    void FollowChords(const std::string& text, std::vector<Note>& notes) const
    {
        for (std::size_t i = 0; i + 1 < chords.size(); ++i) {
            // A copy keeps the full length and stays valid while the vector grows. Taking the last
            // note each time lets one note be split at several changes.
            const Note held = notes.back();
            const double change = chords[i].end, left = held.start + held.beats - change;
            if (change < held.start + 1e-6 || left < 1 - 1e-6) continue;
            const float tone = Tone(text, change);
            // A tone written by letter, or one that both chords share, sounds on without being
            // struck again.
            if (tone == held.from) continue;
            notes.back().beats = change - held.start;
            Note& next = notes.emplace_back(held);
            next.start = change;
            next.beats = left;
            next.from = next.to = tone;
        }
    }
};

struct Range {
    double from, to;
};

std::vector<Range> RangesOf(const Track& track, double length)
{
    if (track.bars.empty()) return {{0, length}};
    std::vector<Range> ranges;
    for (const std::string& word : Words(track.bars)) {
        const auto line = word.find('-');
        const double first = Number(word.substr(0, line));
        const double last = line == std::string::npos ? first : Number(word.substr(line + 1));
        // Bars count from 1 and the last one is included: "1-8" becomes beats 0 to 32, "3" becomes
        // 8 to 12.
        ranges.push_back({(first - 1) * beatsInBar, last * beatsInBar});
    }
    return ranges;
}

}

double LengthOf(const Piece& piece)
{
    const auto chords = ReadChords(piece.chords);
    return chords.empty() ? 0 : chords.back().end;
}

std::vector<Note> Read(const Piece& piece, const Track& track)
{
    const auto chords = ReadChords(piece.chords);
    const bool repeats = !chords.empty();
    std::vector<std::string> words;
    for (const std::string& line : track.notes) {
        for (std::string& word : Words(line)) words.push_back(std::move(word));
    }
    // Without words the loop below would not move on in time and would not end.
    if (words.empty()) Refuse("no notes for", track.instrument);

    std::vector<Note> notes;
    // Without chords or bars there is no end to fill up to, so the range is as good as endless and
    // the words are played once.
    for (const Range range : RangesOf(track, repeats ? chords.back().end : std::numeric_limits<double>::max())) {
        double at = range.from;
        do {
            // A new reader for each pass starts with a duration of 1 again, so that repetitions
            // are alike.
            Reader reader{chords, track.shift};
            for (const std::string& word : words) {
                // Checks the start alone: a word that begins within the range may sound beyond its
                // end.
                if (at > range.to - 1e-6) break;
                at += reader.Read(word, at, notes);
            }
        } while (repeats && at < range.to - 1e-6);
    }
    const auto syllables = Words(track.words);
    for (std::size_t i = 0; i < notes.size() && !syllables.empty(); ++i) {
        // Counts all notes, so one that has its own syllable, or was split off at a change of
        // chord, uses up a place in the list too.
        if (notes[i].syllable.empty()) notes[i].syllable = syllables[i % syllables.size()];
    }
    return notes;
}

}
