// Tests that players can reach every prompt and every feature that is implemented.
#include "ads/planner/InterstitialPlanner.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "state/Requirements.h"
#include "ui/places/HomeEntries.h"

namespace client {

class ReachTest : public RunningGameTest {
protected:
    static std::vector<int> AllRecordIds() {
        std::vector<int> etids;
        for (const auto& [etid, name] : PackedTemplates()->Index()->entity_id_to_name()) etids.push_back(etid);
        return etids;
    }
    static std::string NameOf(int etid) { return GameState::Player->Templates().GetEntityTemplateName(etid); }
};

TEST_F(ReachTest, EachPlannedPromptIsRequested) {
    static std::set<int> checkedPrompts;
    checkedPrompts.clear();
    std::vector<int> prompts;
    for (const int etid : AllRecordIds())
        if (const auto* prompt = PlannedPrompts::Get().Find(etid); prompt && prompt->isAvailable) {
            prompts.push_back(etid);
            PlannedPrompts::Get().Add(etid, {.isAvailable =
                                                 [etid](auto&) {
                                                     checkedPrompts.insert(etid);
                                                     return false;
                                                 },
                                             .show = []() -> platform::Task<bool> { co_return false; }});
        }
    for (const auto transition :
         {Transition::Home, Transition::Between, Transition::FirstMatches, Transition::StartTurn})
        for (const char* context : {InterstitialContext::LobbyAuto, InterstitialContext::BackToLobby})
            EXPECT_FALSE(FindDuePrompt(transition, context));
    for (const int etid : prompts) EXPECT_TRUE(checkedPrompts.contains(etid)) << NameOf(etid);
}

/// After many turns, all implemented features must be unlocked, except for those in this list.
TEST_F(ReachTest, ImplementedFeaturesUnlockAfterManyTurns) {
    const std::set<std::string> lockedFeatures{
        "e_feature_att",
        "e_feature_att_reminder", // this and the previous one: only for another operating system
        "e_feature_facebook_connect_prompt",
        "e_feature_incentivized_fb_connect_prompt", // this and the previous one: only with a real social network
        "e_feature_varav_promo",                    // only with the company's other game
        "e_feature_freecash",                       // only with a partner
        "e_feature_tired_of_ads",
        "e_feature_vip_ad_interstitial",
        "e_feature_vip_ad_interstitial_rv", // this and the previous two: only in experiments
        "e_feature_starter_bundle_02",
        "e_feature_w2e_ladder_short",       // this and the previous one: another variant of the feature is unlocked
        "e_feature_profile_picture_bundle", // sells an option that the settings offer for free
        "e_feature_gem_custom_reminder",
        "e_feature_player_profile",
        "e_feature_settings_menu",      // the code never checks whether this feature is unlocked
        "e_feature_push_notifications", // the bell button in a match asks for the permission instead
    };
    game::LivePlayer& player = *GameState::Player;
    UnlockByTurns(1000);
    player.record.set_turns_completed(1000);
    game::SetCounter(player, "MatchesStarted", 200);
    GiveCoins(-CoinsHeld()); // some offers appear only if the player has no coins
    for (const int etid : AllRecordIds()) {
        const bool isBuilt = HomeEntries::Get().HasDestination(etid) || PlannedPrompts::Get().Find(etid);
        if (isBuilt && game::FindComponent<game::FeatureComponent>(player, etid))
            EXPECT_NE(bool(game::CheckFeature(player, etid, GameTime::Now())), lockedFeatures.contains(NameOf(etid)))
                << NameOf(etid);
    }
}

} // namespace client
