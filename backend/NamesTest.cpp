#include "backend/Names.h"

#include <gtest/gtest.h>
#include <unicode/locid.h>

namespace backend {

/// Lower case must not depend on the region of the computer: in Turkish, the lower case of I is not i.
TEST(NamesTest, RudeWordsAreFoundInAnyLocale) {
    const boost::json::object rules{{"RudeWords", {"pig"}}};
    const icu::Locale defaultLocale = icu::Locale::getDefault();
    UErrorCode status = U_ZERO_ERROR;
    for (const char* region : {"en_US", "tr_TR"}) {
        icu::Locale::setDefault(region, status);
        EXPECT_TRUE(IsRude("You PIG", rules)) << region;
        EXPECT_EQ(Censor("Pig! Pigeon!", rules), "***! Pigeon!") << region;
    }
    icu::Locale::setDefault(defaultLocale, status);
}

TEST(NamesTest, RudeWordsAreFoundInCamelCase) {
    const boost::json::object rules{{"RudeWords", {"pig", "свин"}}};
    for (const char* name : {"BigPig", "PigFace9", "ТыСвин", "pIg"}) EXPECT_TRUE(IsRude(name, rules)) << name;
    for (const char* name : {"Pigeon", "BigPigeon", "SpigOt"}) EXPECT_FALSE(IsRude(name, rules)) << name;
    EXPECT_EQ(Censor("YouPig!", rules), "You***!");
}

} // namespace backend
