#include "economy/scratch_card/ScratchCardDialog.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/util/Lists.h"
#include "economy/scratch_card/ScratchCard.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/scene/Assets.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "ui/Features.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

namespace {
constexpr const char* FieldLayout = "UI/ScratchCard/ScratchCardItem";
} // namespace

// --- A field

void ScratchCardItemUI::Describe(platform::Description& d) {
    d.Bind<&ScratchCardItemUI::amountText, &ScratchCardItemUI::rewardIcon, &ScratchCardItemUI::winningVisuals>();
}

void ScratchCardItemUI::Setup(const game::ScratchCardReward& reward) {
    const game::Grant& grant = reward.grant();
    SafeSetText(amountText, AmountText(grant.grant_amount()));
    SafeSetActive(winningVisuals, false);
    if (!ET::Get(grant.grant_subject_id()))
        logger.Error("A scratch card has an unknown prize: {}", grant.grant_subject_id());
    else if (grant.has_override_icon())
        SetIcon(rewardIcon, grant.override_icon());
    else
        SetIcon(rewardIcon, grant.grant_subject_id());
}

void ScratchCardItemUI::ShowWinningVisuals() { SafeSetActive(winningVisuals, true); }

// --- The card

void ScratchCardDialog::Describe(platform::Description& d) {
    using Dialog = ScratchCardDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::scratchCardManager, &Dialog::gridContainer, &Dialog::closeButtonObject, &Dialog::claimButtonObject,
           &Dialog::OnScratchCardButtonClick, &Dialog::OnScratchingProgress>();
    d.Optional<&Dialog::scratchCardCompleteProgress>();
}

Task<bool> ScratchCardDialog::Display(int entityTemplateId) {
    return ShowForAnswer<bool>("UI/Dialogs/ScratchCardDialog", entityTemplateId);
}

void ScratchCardDialog::Show() {
    answer = true;
    scratchCardManager->canBeErased = false;
    const auto* card = ET::Find<game::ScratchCardComponent>(GetSubject<int>());
    if (!card || card->rewards().empty()) return Close();
    const int winner = game::ChooseWinningPrize(*GameState::Player, card->rewards());
    prize = card->rewards(winner).grant();
    AddFields(card->rewards(), winner);
}

void ScratchCardDialog::AddFields(const game::ScratchCardRewards& rewards, int winner) {
    auto shown = game::GetScratchCardRewardsDisplay(rewards, winner);
    Shuffle(shown);
    for (const auto* reward : shown) {
        const std::string& layout = reward->reward_prefab();
        auto* field = platform::Assets::Get().Create(layout.empty() ? FieldLayout : layout, gridContainer.Get());
        auto* item = field ? field->Get<ScratchCardItemUI>() : nullptr;
        if (!item) continue;
        item->Setup(*reward);
        if (reward == &rewards[winner]) winningPrizeItems.emplace_back(*item);
    }
}

platform::DetachedTask<void> ScratchCardDialog::Claim() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    constexpr const char* reason = "scratch_card";
    const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
        {reason, reason, "", -1, {game::CreateClaimScratchCardCommand(prize)}});
    if (!watched || !node) co_return;
    SafeSetActive(closeButtonObject, false);
    SafeSetActive(claimButtonObject, false);
    scratchCardManager->canBeErased = true;
}

void ScratchCardDialog::OnScratchingProgress() {
    if (isScratched || scratchCardManager->Progress() < scratchCardCompleteProgress) return;
    isScratched = true;
    scratchCardManager->Clear();
    WrapErrors(Celebrate());
}

Task<void> ScratchCardDialog::Celebrate() {
    PlayClip("DailyBonusReveal");
    for (const auto& item : winningPrizeItems) item->ShowWinningVisuals();
    co_await platform::Wait(std::chrono::seconds(2));
    co_await FlyUpText::Play(std::vector{prize});
    Close();
}

void RegisterScratchCard(Features& features) {
    game::AddScratchCardCommands(*features.commands);
    features.Layout<ScratchCardDialog>("UI/Dialogs/ScratchCardDialog");
    features.Layout<ScratchCardItemUI>(FieldLayout);
}

} // namespace client
