#include "backend/Names.h"

#include <gtest/gtest.h>
#include <unicode/locid.h>

namespace backend {

/// In Turkish the small letter of I is another one.
TEST(NamesTest, RudeWordsAreKnownWhateverRegionTheMachineIsSetTo) {
    const boost::json::object rules{{"RudeWords", {"pig"}}};
    const icu::Locale before = icu::Locale::getDefault();
    UErrorCode status = U_ZERO_ERROR;
    for (const char* region : {"en_US", "tr_TR"}) {
        icu::Locale::setDefault(region, status);
        EXPECT_TRUE(IsRude("You PIG", rules)) << region;
        EXPECT_EQ(Censor("Pig! Pigeon!", rules), "***! Pigeon!") << region;
    }
    icu::Locale::setDefault(before, status);
}

} // namespace backend
