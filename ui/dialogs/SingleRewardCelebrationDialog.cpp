#include "ui/dialogs/SingleRewardCelebrationDialog.h"

#include "app/SoundManager.h"
#include "state/Grants.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {
struct SingleRewardCelebrationParams : AnswerDialogParams<bool> {
    std::string message;
    game::Grant grant;
};
} // namespace

void SingleRewardCelebrationDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SingleRewardCelebrationDialog::rewardIcon, &SingleRewardCelebrationDialog::amountText>();
    d.Optional<&SingleRewardCelebrationDialog::messageText, &SingleRewardCelebrationDialog::anim>();
}

platform::Task<bool> SingleRewardCelebrationDialog::Display(game::Grant grant, std::string messageText,
                                                            bool isSystemDialog) {
    auto parameters = std::make_shared<SingleRewardCelebrationParams>();
    parameters->AssetName = "UI/Dialogs/SingleRewardCelebrationDialog";
    parameters->IsSystemDialog = isSystemDialog;
    parameters->message = std::move(messageText);
    parameters->grant = std::move(grant);
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> SingleRewardCelebrationDialog::Display(int resourceEtid, int resourceAmt, std::string messageText,
                                                            bool isSystemDialog) {
    return Display(game::MakeGrant(game::ResourceGrant, resourceEtid, resourceAmt), std::move(messageText),
                   isSystemDialog);
}

void SingleRewardCelebrationDialog::Show() {
    answer = true;
    const auto& parameters = ParametersAs<SingleRewardCelebrationParams>();
    const auto look = LookOf(parameters.grant);
    if (look) look->ShowIcon(rewardIcon);
    amountText->SetText(look ? look->Text : "");
    SafeSetText(messageText, parameters.message.empty() ? Loc::alize("reward_dialog_header") : parameters.message);
    if (anim) anim->Play("play");
    PlayClip("ChestOpen");
}

} // namespace client
