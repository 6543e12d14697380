#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "match/practice/PracticeStarter.h"
#include "modes/ModeSamples.h"
#include "modes/wacky/WackyModeGame.h"
#include "modes/wacky/WackySample.h"
#include "platform/core/Dates.h"
#include "social/ranking/SampleRanking.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {

void RunSampleMode(const std::string& mode) {
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    const std::string modes = json::serialize(json::object{
        {"Modes", json::array{json::string(mode)}}, {"RecurBaseTime", now - 86400}, {"RecurFreqSeconds", 604800}});
    StartSampleEvent("wacky_mode", 24, 369, {{"Global", {{"Type", "WackyMode"}}}, {"MetaData", modes}});
}

namespace {

using platform::Task;

Task<void> OpenWackyHome() {
    RunSampleMode("bonus");
    co_await PracticeStarter::Begin("Easy", "sample");
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
}

const Samples wackyModeSamples("wacky",
                               {{"Home", &OpenWackyHome, [](game::LivePlayer& player) { UnlockFeatures(player, 75); }},
                                {"Ranking",
                                 [] {
                                     RunSampleMode("words");
                                     return WackyModeDialog::DisplayLeaderboard("WackyWords");
                                 },
                                 &UnlockAllFeatures},
                                {"Ranking-over", [] { return WackyModeDialog::DisplayLeaderboard("WackyFast"); },
                                 &UnlockAllFeatures},
                                {"Rules-bonus", [] { return WackyModeDialog::DisplayRules("WackyBonus"); }},
                                {"Rules-fast", [] { return WackyModeDialog::DisplayRules("WackyFast"); }},
                                {"Rules-words", [] { return WackyModeDialog::DisplayRules("WackyWords"); }}});

} // namespace
} // namespace client
