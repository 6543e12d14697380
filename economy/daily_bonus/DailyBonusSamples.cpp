#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusRandomCardsDialog.h"
#include "economy/daily_bonus/DailyBonusRvLadderDialog.h"
#include "economy/daily_bonus/DailyBonusTurnsDialog.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using namespace game::KnownETs;

void UnlockDailyBonuses(game::LivePlayer& player) { game::IncTurnsCompletedForFeatures(player, 46); }

/// Opens the dialog after the player has won `wonCount` cards.
platform::Task<void> OpenCards(int wonCount) {
    std::vector commands{game::CreateUpdateDailyBonusStateCommand(MainDailyBonusEtid)};
    for (int i = 0; i < wonCount; ++i) {
        commands.push_back(game::CreateClaimDailyBonusCommand(MainDailyBonusEtid, i * 2));
        commands.push_back(game::CreateIncrementDailyBonusProgressCommand(MainDailyBonusEtid, game::DailyCardPicks));
    }
    if (wonCount > 0 && wonCount < game::DailyCardPrizes) commands.pop_back();
    co_await EnqueueTogether(std::move(commands));
    co_await DailyBonusRandomCardsDialog::Display(MainDailyBonusEtid);
}

platform::Task<void> OpenTurns(int turns) {
    std::vector commands{game::CreateUpdateDailyBonusStateCommand(DailyBonusTurns)};
    for (int i = 0; i < turns; ++i)
        commands.push_back(game::CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, game::DailyTurnsPlayed));
    for (int i = 0; i < 3; ++i) commands.push_back(game::CreateClaimDailyBonusCommand(DailyBonusTurns));
    co_await EnqueueTogether(std::move(commands));
    co_await DailyBonusTurnsDialog::Display();
}

/// Shows the card of the crowns chest, which contains the daily turns button, and the shortcut to the daily cards.
platform::Task<void> ShowDailyTurnsButton(int turns) {
    ServiceLocator::UI->SetBackground("UI/Looks/Sky");
    ServiceLocator::UI->AddHUDElement("UI/Carousel/CrownsChestCarouselItem");
    ServiceLocator::UI->AddHUDElement("UI/Lobby/DailyBonusHUDButton")->SetAnchoredPosition({0, 400});
    std::vector commands{game::CreateUpdateDailyBonusStateCommand(DailyBonusTurns)};
    for (int i = 0; i < turns; ++i)
        commands.push_back(game::CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, game::DailyTurnsPlayed));
    co_await EnqueueTogether(std::move(commands));
}

const Samples dailyBonusSamples(
    "economy/daily_bonus",
    {
        {"DailyBonusRandomCardsDialog", [] { return OpenCards(0); }, &UnlockDailyBonuses},
        {"DailyBonusRandomCardsDialog-one", [] { return OpenCards(1); }, &UnlockDailyBonuses},
        {"DailyBonusRandomCardsDialog-over", [] { return OpenCards(4); }, &UnlockDailyBonuses},
        {"DailyBonusRvLadderDialog",
         []() -> platform::Task<void> {
             co_await EnqueueTogether({game::CreateUpdateDailyBonusStateCommand(DailyBonusRvLadder),
                                       game::CreateClaimDailyBonusCommand(DailyBonusRvLadder, game::FreeLadderGift),
                                       game::CreateClaimDailyBonusCommand(DailyBonusRvLadder, 0)});
             co_await DailyBonusRvLadderDialog::Display(DailyBonusRvLadder);
         }},
        {"DailyTurnsButton", [] { return ShowDailyTurnsButton(3); }, &UnlockDailyBonuses},
        {"DailyTurnsButton-collect", [] { return ShowDailyTurnsButton(7); }, &UnlockDailyBonuses},
        {"DailyBonusTurnsDialog", [] { return OpenTurns(13); }, &UnlockDailyBonuses},
        {"DailyBonusTurnsDialog-done", [] { return OpenTurns(25); }, &UnlockDailyBonuses},
    });

} // namespace
} // namespace client
