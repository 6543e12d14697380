#include "content/KnownETs.h"
#include "devtools/DeveloperTools.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusRandomCardsDialog.h"
#include "economy/daily_bonus/DailyBonusRvLadderDialog.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "state/ISimulationManager.h"

namespace client {
namespace {

using namespace game::KnownETs;

const DeveloperTools dailyBonusTools([](DeveloperTools& tools) {
    tools.Button("Daily cards", [] { WrapErrors(DailyBonusRandomCardsDialog::Display(MainDailyBonusEtid)); });
    tools.Button("Daily turn +1", [] {
        WrapErrors(Enqueue(game::CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, game::DailyTurnsPlayed)));
    });
    tools.Button("Video ladder", [] { WrapErrors(DailyBonusRvLadderDialog::Display(DailyBonusRvLadder)); });
});

} // namespace
} // namespace client
