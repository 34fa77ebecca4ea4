/*
 * Checks the comparison of a client's version with the lowest one allowed, as a table of both
 * texts and the expected verdict. A lowest version that can't be read counts as outdated, so
 * malformed texts expect true.
 */
#include "runtime/text/Version.h"

#include <gtest/gtest.h>

namespace Orvex {

TEST(Version, TellsWhichClientsAreTooOld) {
    struct Case {
        std::string_view client, lowest;
        bool outdated;
    };
    // Numbers are compared as numbers, so 1.10.0 is above 1.9.9. A number left out is lower than
    // 0, so client 1.2 is too old for 1.2.0, while 1.2.0 satisfies 1.2.
    for (const Case& c : std::initializer_list<Case>{{"1.2.0", "1.2", false},
                                                     {"1.2", "1.2.0", true},
                                                     {"1.10.0", "1.9.9", false},
                                                     {"1.2.3", "1.2.3.0", true},
                                                     {"1.2.3", "1.2.3", false},
                                                     {"1.2.3", "0.0.0", true},
                                                     {"1.2.3", "", true},
                                                     {"1.2.3", "1", true},
                                                     {"1.2.3", "1.-2", true},
                                                     {"1.2.3", "1.2.", true},
                                                     {"1.2.3", "1.2.3.4.5", true},
                                                     {"1.2.3", "1.2b", true}})
        EXPECT_EQ(IsOutdated(Version::Parse(c.client).value(), c.lowest), c.outdated)
            << c.client << " against " << c.lowest;
}

}  // namespace Orvex
