#include "modes/quest/ProgressionQuestCard.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/quest/ProgressionQuestManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void ProgressionQuestCard::Describe(platform::Description& d) {
    using Card = ProgressionQuestCard;
    d.Bind<&Card::stateSwitch, &Card::timerLabel, &Card::OnPlayClicked>();
    d.Optional<&Card::progressText, &Card::levelCompleteIndicators, &Card::OnHelpClicked>();
}

void ProgressionQuestCard::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &ProgressionQuestCard::Setup);
    Setup();
}

void ProgressionQuestCard::Setup() {
    if (!GameState::Player || !ServiceLocator::ProgressionQuest) return;
    const auto& quest = *ServiceLocator::ProgressionQuest;
    const auto now = GameTime::Now();
    const auto& round = quest.GetState();
    std::string state = "event_cooldown";
    std::optional<game::Time> until;
    if (!quest.IsActive()) {
        if (const auto period = game::FindQuestPeriod(*GameState::Player, now))
            until = now < period->begins ? period->begins : period->nextBegins;
    } else {
        switch (game::GetRoundState(*GameState::Player, now)) {
        case game::QuestRoundState::NotStarted: state = "start"; break;
        case game::QuestRoundState::Active:
            state = "active";
            until = game::ToTime(round.round_ends_at());
            break;
        case game::QuestRoundState::RoundOver:
            state = quest.CurrentCooldown().isLast ? "last_round" : "round_cooldown";
            until = quest.CurrentCooldown().until;
            break;
        case game::QuestRoundState::Claimable: state = "claim"; break;
        }
    }
    stateSwitch->SetState(state);
    SafeSetText(progressText, fmt::format("{}/{}", round.level_index(), quest.GetConfig().levels()));
    for (size_t i = 0; i < levelCompleteIndicators.size(); ++i)
        SafeSetActive(levelCompleteIndicators[i], state == "active" && int(i) < round.level_index());
    SafeSetActive(timerLabel, until.has_value());
    const char* textKey = state == "event_cooldown"   ? "progression_quest_next_in"
                          : state == "round_cooldown" ? "progression_quest_round_in"
                          : state == "last_round"     ? "progression_quest_ends_in"
                                                      : "duel_journey_time_left";
    if (until)
        timerLabel->Show(
            {.End = *until, .TextKey = textKey, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] { Setup(); }});
}

void ProgressionQuestCard::OnPlayClicked() { WrapErrors(ServiceLocator::ProgressionQuest->Play()); }
void ProgressionQuestCard::OnHelpClicked() {
    WrapErrors(HowToPlayDialog::Display("UI/ProgressionQuest/ProgressionQuestTutorialDialog"));
}

} // namespace client
