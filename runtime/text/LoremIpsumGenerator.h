#pragma once

#include <string>

namespace Orvex::Utils {

// Text for what has none yet: paragraphs between <p> and </p>. All sentences have the same number of words.
std::string GenerateLoremIpsum(int minWords, int maxWords, int minSentences, int maxSentences,
                               int paragraphs);

}  // namespace Orvex::Utils
