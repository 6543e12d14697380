#include "tutorial/SingleTimeGrantDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/Rewards.h"
#include "ui/Icons.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

namespace {
struct SingleTimeGrantDialogParams : AnswerDialogParams<bool> {
    int EntityTemplateId = 0;
};
} // namespace

platform::Task<bool> SingleTimeGrantDialog::Display(int rewardEtid) {
    auto parameters = std::make_shared<SingleTimeGrantDialogParams>();
    parameters->AssetName = "UI/Dialogs/SingleTimeGrantDialog";
    parameters->EntityTemplateId = rewardEtid;
    return ShowForAnswer(std::move(parameters));
}

void SingleTimeGrantDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SingleTimeGrantDialog::HeaderText, &SingleTimeGrantDialog::BodyText, &SingleTimeGrantDialog::QuantityLabel,
           &SingleTimeGrantDialog::BalanceLabel, &SingleTimeGrantDialog::Icon>();
}

int SingleTimeGrantDialog::EntityTemplateId() const {
    return ParametersAs<SingleTimeGrantDialogParams>().EntityTemplateId;
}

void SingleTimeGrantDialog::Show() {
    answer = true;
    const auto& player = *GameState::Player;
    const int etid = EntityTemplateId();
    const auto* reward = game::FindComponent<game::SingleTimeRewardComponent>(player, etid);
    if (!reward || reward->grants().empty()) return Close();
    WrapErrors(ServiceLocator::UI->ToggleBlurBackground(true, true));
    PlayClip("DailyPuzzleCollect");
    const std::string name = player.Templates().GetEntityTemplateName(etid);
    const int amount = reward->grants(0).grant_amount();
    HeaderText->SetText(Loc::alize(name + "_title"));
    BodyText->SetText(Loc::alize(name + "_body", {{"amount", FormatNumber(amount)}}));
    QuantityLabel->SetText(FormatNumber(amount));
    BalanceLabel->SetText(FormatNumber(game::GetCoins(player, GameTime::Now())));
    SetImage(Icon, reward->icon());
}

void SingleTimeGrantDialog::Close() {
    const int etid = EntityTemplateId();
    AnswerDialog::Close();
    WrapErrors(ServiceLocator::UI->ToggleBlurBackground(false, true));
    if (!game::FindComponent<game::SingleTimeRewardComponent>(*GameState::Player, etid)) return;
    WrapErrors(Enqueue(game::CreateClaimSingleTimeRewardCommand(etid)));
    PlayClip("CashRegister");
}

} // namespace client
