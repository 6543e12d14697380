#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "match/rules/WackyMode.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/wacky/WackyModeGame.h"
#include "platform/core/Dates.h"
#include "social/ranking/SampleRanking.h"
#include "state/Flags.h"
#include "state/PuzzleDates.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

void MeetAll(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 1000);
    auto& seen =
        *player.record.mutable_ftue_unlocking_features_state()->mutable_new_dialog_seen_count_by_feature_etid();
    for (const auto* feature : player.Templates().GetEntityTemplatesByTag(game::Feature))
        seen[feature->entity_template_id()] = 1;
    (*player.record.mutable_flags())[game::BrainStartSeen] = 1;
    for (const int news : {1010, 1011, 1020, 1021, 1030, 1031}) player.record.add_seen_motds(news);
    (*player.record.mutable_flags())["event_told_on_day"] = game::LocalDayNumber(GameTime::Now()); // no other opens
}

/// That mode runs since yesterday, with the player among twenty others.
void Begin(const std::string& mode) {
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    const std::string modes = json::serialize(json::object{
        {"Modes", json::array{json::string(mode)}}, {"RecurBaseTime", now - 86400}, {"RecurFreqSeconds", 604800}});
    RunSampleEvent("wacky_mode",
                   {{"Registration", {{"Ruleset", "{}"}}},
                    {"Scope", {{"Global", {{"Type", "WackyMode"}}}, {"MetaData", modes}}},
                    {"Scoring", {{"PrimaryScoreName", "points"}}},
                    {"Presentation", {{"FullNameKey", "event_wacky_mode"}}},
                    {"RewardStructure", {{"Tiers", json::array()}}}},
                   24, 369);
}

Task<void> Home() {
    Begin("bonus");
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
}

const Samples samples("wacky",
                      {{"Home", &Home, &MeetAll},
                       {"Ranking",
                        [] {
                            Begin("words");
                            return WackyModeDialog::DisplayLeaderboard("WackyWords");
                        },
                        &MeetAll},
                       {"Ranking-over", [] { return WackyModeDialog::DisplayLeaderboard("WackyFast"); }, &MeetAll},
                       {"Rules-bonus", [] { return WackyModeDialog::DisplayRules("WackyBonus"); }},
                       {"Rules-fast", [] { return WackyModeDialog::DisplayRules("WackyFast"); }},
                       {"Rules-words", [] { return WackyModeDialog::DisplayRules("WackyWords"); }}});

} // namespace
} // namespace client
