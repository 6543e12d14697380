#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"

#include "app/GameState.h"
#include "app/util/TimeFormat.h"
#include "modes/solo/rules/SoloTime.h"
#include "modes/solo/SoloModeManager.h"
#include "platform/core/Log.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {
const platform::Log dialogLog("client.SoloGameHowToPlayDialog");
}

platform::Task<bool> SoloGameHowToPlayDialog::Display(game::SoloBoard::Type boardType) {
    return ShowForAnswer<bool>("UI/Solo/SoloGameHowToPlayDialog", boardType);
}

void SoloGameHowToPlayDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloGameHowToPlayDialog::title, &SoloGameHowToPlayDialog::howTo, &SoloGameHowToPlayDialog::aim,
           &SoloGameHowToPlayDialog::starTimes, &SoloGameHowToPlayDialog::cups, &SoloGameHowToPlayDialog::MetaSwitch,
           &SoloGameHowToPlayDialog::EasyDifficulty, &SoloGameHowToPlayDialog::MediumDifficulty,
           &SoloGameHowToPlayDialog::HardDifficulty>();
}

void SoloGameHowToPlayDialog::Show() {
    answer = true;
    const auto boardType = GetSubject<game::SoloBoard::Type>();
    const bool isQuest = boardType == game::SoloBoard::ProgressionQuest,
               isJourney = boardType == game::SoloBoard::SoloJourney;
    title->SetText(Loc::alize(isQuest ? "progression_quest_title" : isJourney ? "solo_journey_title" : "solo_title"));
    howTo->SetText(Loc::alize(isQuest ? "solo_how_to_quest" : "solo_how_to"));
    SafeSetActive(aim, isQuest || isJourney);
    SafeSetText(aim, Loc::alize(isQuest ? "progression_quest_quit_body" : "solo_journey_tutorial_body"));
    SafeSetActive(starTimes, !isQuest); // hidden in the quest, where the play time does not matter
    // Hides the league points in journeys, which earn none, and while leagues are locked.
    SafeSetActive(cups, !isJourney && SoloModeManager::GetLeagueCupsForSolo("Easy", 1, false) > 0);
    MetaSwitch->SetState(SoloModeManager::IsSoloMetaEnabled() ? "meta" : "nometa");
    const bool hasAllLimits =
        Render(EasyDifficulty, "Easy") && Render(MediumDifficulty, "Medium") && Render(HardDifficulty, "Hard");
    if (!hasAllLimits) Close();
}

bool SoloGameHowToPlayDialog::Render(const DifficultyUi& ui, const std::string& difficulty) {
    const auto* limits = game::SoloStarLimits(*GameState::Player, difficulty);
    if (!limits) {
        dialogLog.Error("replay level dialog star tuning had no setting for difficulty {}", difficulty);
        return false;
    }
    const auto formatTime = [](int seconds) { return FormatTimeDigitalTwoParts(std::chrono::seconds(seconds)); };
    SafeSetText(ui.TwoStarTimeLabel, formatTime(limits->time_limit_2_stars_seconds()));
    SafeSetText(ui.ThreeStarTimeLabel, formatTime(limits->time_limit_3_stars_seconds()));
    for (size_t i = 0; i < ui.LeagueCupAmounts.size(); ++i)
        SafeSetText(ui.LeagueCupAmounts[i],
                    AmountText(SoloModeManager::GetLeagueCupsForSolo(difficulty, int(i) + 1, false)));
    return true;
}

} // namespace client
