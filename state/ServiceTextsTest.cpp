#include "app/GameState.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "state/GrantsJson.h"
#include "state/RequirementsJson.h"

#include <gtest/gtest.h>

namespace game {

/// Requirements and grants as services write them, with names of content records.
class ServiceTextsTest : public testing::Test {
protected:
    ServiceTextsTest() {
        templates->Add(29179, "e_resource_coin");
        client::GameState::Player = std::make_shared<LivePlayer>(templates);
    }
    ~ServiceTextsTest() override { client::GameState::Player.reset(); }

    static client::json::value Json(std::string_view text) { return client::json::parse(text); }

    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const platform::LogRecorder log;
};

TEST_F(ServiceTextsTest, RequirementsKeepWhatCanBeRead) {
    const RequirementSet set = ParseRequirementSet(Json(R"({"Unlock": [
        {"requirementType": "ResourceRequirement", "checkType": "GreaterThan", "checkSubject": "e_resource_coin",
         "checkAmount": 5},
        {"requirementType": "OrRequirement", "checkType": "0", "checkAmount": 1, "subRequirements": [
            {"requirementType": "FlagRequirement", "checkType": "EqualTo", "checkSubject": "tea"}, 7]},
        {"requirementType": "NoSuchRequirement", "checkType": "EqualTo"},
        {"requirementType": "FlagRequirement"}], "Cost": 3})")
                                                       .get_object());
    ASSERT_EQ(set.unlock_size(), 2);
    EXPECT_EQ(set.unlock(0).check_subject_id(), 29179);
    EXPECT_EQ(set.unlock(0).check_type(), GreaterThan);
    EXPECT_EQ(set.unlock(1).sub_requirements_size(), 1);
    EXPECT_EQ(log.Count("Requirement was not an object"), 1);
    EXPECT_EQ(log.Count("Failed to parse req type - unknown NoSuchRequirement"), 1);
    EXPECT_EQ(log.Count("Failed to parse requirement - missing check type"), 1);
}

TEST_F(ServiceTextsTest, GrantsAreReadAsAWhole) {
    const std::string coins =
        R"({"grantType": "ResourceGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 9})";
    const auto grants = ParseGrantList(fmt::format(R"({{"Grants": [{}, {}]}})", coins, coins), *templates);
    ASSERT_TRUE(grants);
    ASSERT_EQ(grants->size(), 2);
    EXPECT_EQ(grants->at(1).grant_subject_id(), 29179);
    EXPECT_EQ(grants->at(1).grant_amount(), 9);
    EXPECT_FALSE(ParseGrantList(R"({"Grants": [{"grantSubjectId": "e_unknown"}]})", *templates));
    EXPECT_EQ(ReplaceEntityTemplateNames(R"(["e_resource_coin", "e_x", "e_resource_coin"])", *templates),
              R"([29179, "e_x", 29179])");

    GrantList some;
    EXPECT_FALSE(ParseGrantList(
        Json(fmt::format(R"([{}, {{"grantType": "LootGrant", "grantSubjectId": "e_resource_coin", "grantAmount": 1}}])",
                         coins))
            .get_array(),
        *templates, some));
    EXPECT_EQ(some.size(), 1);
}

} // namespace game
