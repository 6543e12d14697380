#include "ui/dialogs/SingleRewardCelebrationDialog.h"

#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "ui/Loc.h"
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
    game::Grant grant;
    grant.set_grant_type(game::ResourceGrant);
    grant.set_grant_subject_id(resourceEtid);
    grant.set_grant_amount(resourceAmt);
    return Display(std::move(grant), std::move(messageText), isSystemDialog);
}

void SingleRewardCelebrationDialog::Show() {
    answer = true;
    const auto& parameters = ParametersAs<SingleRewardCelebrationParams>();
    const game::Grant& grant = parameters.grant;
    if (grant.has_override_icon())
        SetIcon(rewardIcon, grant.override_icon());
    else
        SetIcon(rewardIcon, grant.grant_subject_id());
    amountText->SetText(FormatNumber(grant.grant_amount()));
    SafeSetText(messageText, parameters.message.empty() ? Loc::alize("reward_dialog_header") : parameters.message);
    if (anim) anim->Play("play");
    PlayClip("ChestOpen");
}

} // namespace client
