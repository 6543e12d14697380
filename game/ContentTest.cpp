#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/FeatureList.h"
#include "platform/core/Log.h"
#include "platform/draw/Pictures.h"
#include "platform/scene/Engine.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Requirements.h"
#include "state/ViewRequirements.h"

#include <gtest/gtest.h>

namespace client {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

/// Calls `visit` for each message of type `Part` in `whole`, also for those inside another `Part`.
template <class Part> void VisitAll(const Message& whole, const std::function<void(const Part&)>& visit) {
    if (const auto* part = dynamic_cast<const Part*>(&whole)) visit(*part);
    const auto& reflection = *whole.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    reflection.ListFields(whole, &fields);
    for (const auto* field : fields) {
        if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
        if (!field->is_repeated()) {
            VisitAll(reflection.GetMessage(whole, field), visit);
            continue;
        }
        for (int i = 0; i < reflection.FieldSize(whole, field); ++i)
            VisitAll(reflection.GetRepeatedMessage(whole, field, i), visit);
    }
}

} // namespace

class ContentTest : public testing::Test {
protected:
    template <class Part> void ExpectAll(const std::function<bool(const Part&)>& exists,
                                         const std::function<std::string(const Part&)>& name) {
        for (const auto& [etid, recordName] : content->Index()->entity_id_to_name())
            VisitAll<Part>(*content->GetEntityTemplateById(etid), [&](const Part& part) {
                EXPECT_TRUE(exists(part)) << recordName << " names " << name(part);
            });
    }
    const std::shared_ptr<EntityTemplateManager> content = PackedTemplates();
};

TEST_F(ContentTest, ItsPicturesAndLayoutsExist) {
    const platform::Engine engine;
    const auto exists = [](const game::AssetRef& asset) {
        const std::string& path = asset.path();
        const bool isColour = !path.contains('/'); // a path without a slash is the name of a colour, not of a file
        return isColour || platform::Assets::Get().Find(path, {".xml"}) || platform::FindPicture(path);
    };
    ExpectAll<game::AssetRef>(exists,
                              [](const auto& asset) { return "assets/" + asset.path() + ", which is missing"; });
    for (const auto* resource : content->GetEntityTemplatesByTag(game::Resource))
        EXPECT_FALSE(resource->components().asset().icon().path().empty())
            << content->GetEntityTemplateName(resource->entity_template_id()) << " needs an icon";
}

TEST_F(ContentTest, RewardsAndPricesNameResources) {
    const auto isResource = [&](int etid) {
        return game::FindComponent<game::ResourceComponent>(*content, etid) != nullptr;
    };
    ExpectAll<game::Grant>(
        [&](const auto& grant) {
            return grant.grant_type() != game::ResourceGrant || isResource(grant.grant_subject_id());
        },
        [](const auto& grant) { return grant.ShortDebugString(); });
    ExpectAll<game::Requirement>(
        [&](const auto& price) {
            return price.requirement_type() != game::ResourceRequirement || isResource(price.check_subject_id());
        },
        [](const auto& price) { return price.ShortDebugString(); });
}

TEST_F(ContentTest, ThePiggyBankMatchesTheBasicCoinPack) {
    using game::IAPComponent;
    const auto* bank = content->GetEntityTemplateByNameThisIsExpensive("e_piggy_bank_main");
    ASSERT_TRUE(bank);
    const auto& piggyBank = bank->components().piggy_bank();
    const auto *piggyBankProduct = game::FindComponent<IAPComponent>(*content, piggyBank.iap_etid()),
               *pack = game::FindComponent<IAPComponent>(*content, game::KnownETs::BasicCoinBundle);
    ASSERT_TRUE(piggyBankProduct && pack);
    EXPECT_EQ(piggyBankProduct->msrp_pennies(), pack->msrp_pennies());
    ASSERT_FALSE(pack->grants().empty()); // the first grant is for all buyers; the others are only for some
    EXPECT_EQ(pack->grants(0).grant_subject_id(), piggyBank.resource_etid());
    EXPECT_EQ(pack->grants(0).grant_amount(), piggyBank.purchase_amount());
}

/// Some texts contain numbers that are defined in content records. If a check fails, its message names the texts to
/// change.
TEST_F(ContentTest, TextsMatchNumbersInTheContent) {
    const auto componentsOf = [&](const char* name) -> const game::ComponentSet& {
        return content->GetEntityTemplateByNameThisIsExpensive(name)->components();
    };
    for (const auto& quest : componentsOf("e_feature_progression_quest").progression_quest().configs()) {
        EXPECT_EQ(quest.levels(), 5) << "progression_quest_card, progression_quest_new_body";
        EXPECT_EQ(quest.total_players(), 20)
            << "progression_quest_card, progression_quest_new_body, progression_quest_how_to_levels";
    }
    for (const auto& race : componentsOf("e_feature_race_mode").race_mode().configs()) {
        EXPECT_EQ(race.rewards_size(), 3) << "race_rules_prize, race_lost";
        EXPECT_EQ(race.round_duration(), 24 * 3600) << "race_card, race_rules_goal";
        EXPECT_EQ(race.schedule().duration(), 3 * 24 * 3600) << "race_feature_description";
    }
    const auto& survivor = componentsOf("e_feature_survivor_mode").survivor_mode();
    EXPECT_EQ(survivor.round_tuning_size(), 5) << "survivor_card";
    EXPECT_EQ(survivor.num_other_players(), 24) << "survivor_card";
    EXPECT_EQ(survivor.leaderboard_letter_placed_points(), 1) << "survivor_ranking_points";
    EXPECT_EQ(survivor.leaderboard_round_survived_points(), 10) << "survivor_ranking_points";
}

TEST_F(ContentTest, EachRequirementCanBeEvaluated) {
    const platform::Engine engine;
    RegisterFeatures();
    game::LivePlayer player(content);
    game::InitializeExperiments(player, "{}");
    ExpectAll<game::Requirement>(
        [&](const auto& requirement) {
            game::RequirementList list;
            *list.Add() = requirement;
            const auto isAnswered = [&](const auto& values) {
                const platform::LogRecorder log;
                (void)game::CheckRequirements(list, values, platform::UtcClock::now());
                return log.Lines().empty();
            };
            // Some types of requirements may be used only by tutorials and screens. The game evaluates these with
            // ViewRequirementsManager.
            return isAnswered(player) || isAnswered(ViewRequirementsManager(player));
        },
        [](const auto& requirement) { return requirement.ShortDebugString(); });
}

} // namespace client
