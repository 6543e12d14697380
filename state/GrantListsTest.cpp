#include "state/GrantLists.h"

#include "content/TestTemplates.h"

#include <gtest/gtest.h>

namespace game {

TEST(GrantListsTest, NameContentRecordsWhereIdsAreExpected) {
    client::TestTemplates templates;
    templates.Add(29179, "e_resource_coin");
    const std::string coins =
        R"({"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 9})";
    const auto grants = ParseGrantList(fmt::format(R"({{"Grants": [{}, {}]}})", coins, coins), templates);
    ASSERT_TRUE(grants);
    ASSERT_EQ(grants->size(), 2);
    EXPECT_EQ(grants->at(1).grant_subject_id(), 29179);
    EXPECT_EQ(grants->at(1).grant_amount(), 9);
    EXPECT_FALSE(ParseGrantList(R"({"Grants": [{"grantSubjectId": "e_unknown"}]})", templates));
    EXPECT_EQ(ReplaceEntityTemplateNames(R"(["e_resource_coin", "e_x", "e_resource_coin"])", templates),
              R"([29179, "e_x", 29179])");

    GrantList some;
    const std::string loot = R"({"grantType": "LootGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 1})";
    const auto values = client::json::parse(fmt::format("[{}, {}, {}]", coins, loot, coins));
    EXPECT_FALSE(ParseGrantList(values.get_array(), templates, some));
    EXPECT_EQ(some.size(), 1) << "the grants before the invalid one are kept";
}

} // namespace game
