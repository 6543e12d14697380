#include "match/lobby/StakesBuyinPrompt.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "economy/offers/OutOfResources.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/BoardNames.h"
#include "match/stakes/GameStakesManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/Resources.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/Loc.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

namespace {

struct BuyinParams : AnswerDialogParams<bool> {
    client::Match Match;
};

} // namespace

Task<bool> StakesBuyinPrompt::Display(const Match& match) {
    auto parameters = std::make_shared<BuyinParams>();
    parameters->AssetName = "UI/Dialogs/StakesBuyinPrompt";
    parameters->Match = match;
    return ShowForAnswer(std::move(parameters));
}

void StakesBuyinPrompt::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&StakesBuyinPrompt::BodyText, &StakesBuyinPrompt::BuyinAmount, &StakesBuyinPrompt::RewardAmount,
           &StakesBuyinPrompt::BoardSize, &StakesBuyinPrompt::TableIcon, &StakesBuyinPrompt::OnOkClicked>();
}

void StakesBuyinPrompt::Show() {
    const Match& match = ParametersAs<BuyinParams>().Match;
    const auto table = game::FindStakes(*GameState::Player, match.UniqueId, match.StakesAmount);
    BodyText->SetText(Loc::alize("matchview_stakes_buyin_prompt", {{"name", GetOpponentName(match)}}));
    for (const auto& text : BuyinAmount) text->SetText(FormatNumber(match.StakesAmount));
    RewardAmount->SetText(FormatNumber(table ? table->reward_amount() : 0));
    BoardSize->SetText(NameBoard(match.Difficulty));
    if (table && !table->table_icon().empty()) TableIcon->sprite = *platform::Sprite::Parse(table->table_icon());
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match&) {
            if (!isPaying) CloseIfOver();
        });
}

bool StakesBuyinPrompt::CloseIfOver() {
    const Match* current =
        OnlineMatches() ? OnlineMatches()->Service().Find(ParametersAs<BuyinParams>().Match.UniqueId) : nullptr;
    if (!current || !current->IsComplete()) return false;
    Close();
    WrapErrors(FlyUpText::PlayGeneric(Loc::alize("match_cancelled")));
    return true;
}

Task<void> StakesBuyinPrompt::BeginBuyIn() {
    const ReentrancyGuard guard(isPaying);
    if (!guard) co_return;
    const Match match = ParametersAs<BuyinParams>().Match;
    if (match.StakesAmount > game::GetGems(*GameState::Player, GameTime::Now())) {
        co_await OutOfPremiumDialog::Display();
        co_return;
    }
    if (co_await ServiceLocator::GameStakes->DoBuyIn(match))
        CloseWith(true);
    else if (!CloseIfOver())
        co_await ShowMatchStartFailure();
}

} // namespace client
