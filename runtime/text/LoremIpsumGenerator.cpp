/*
 * Fills paragraphs with random words from a fixed list. The numbers of sentences and words are
 * drawn once, before the loops, so the paragraphs differ in their words but not in their shape.
 */
#include "runtime/text/LoremIpsumGenerator.h"

#include "runtime/math/Random.h"

namespace Orvex::Utils {

std::string GenerateLoremIpsum(int minWords, int maxWords, int minSentences, int maxSentences,
                               int paragraphs) {
    static constexpr std::string_view kWords[] = {
        "lorem", "ipsum",   "dolor",  "sit",     "amet",    "consectetuer", "adipiscing",
        "elit",  "sed",     "diam",   "nonummy", "nibh",    "euismod",      "tincidunt",
        "ut",    "laoreet", "dolore", "magna",   "aliquam", "erat"};
    // The lower bound itself is left out: as Range stops short of its upper bound, which the index
    // into kWords relies on too, 3 and 5 give 4 or 5.
    const auto draw = [](int least, int most) { return least + 1 + OrvRandom::Range(0, most - least); };
    const int sentences = draw(minSentences, maxSentences), words = draw(minWords, maxWords);
    std::string text;
    for (int paragraph = 0; paragraph < paragraphs; ++paragraph) {
        text += "<p>";
        for (int sentence = 0; sentence < sentences; ++sentence) {
            for (int word = 0; word < words; ++word)
                (text += word ? " " : "") += kWords[OrvRandom::Range(0, int(std::size(kWords)))];
            text += ". ";
        }
        text += "</p>";
    }
    return text;
}

}  // namespace Orvex::Utils
