#include "economy/store/IAPCelebrationDialog.h"

#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "platform/motion/Move.h"
#include "state/Grants.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Seconds;
using platform::Task;

namespace {

struct Params : AnswerDialogParams<bool> {
    std::vector<game::Grant> Given;
};

std::vector<game::Grant> Sorted(std::vector<game::Grant> grants) {
    using namespace game::KnownETs;
    std::erase_if(grants, [](const game::Grant& grant) { return grant.grant_type() == game::CounterGrant; });
    auto next = grants.begin();
    const auto moveForward = [&](auto matches) {
        const auto found = std::find_if(next, grants.end(), matches);
        if (found != grants.end()) std::rotate(next++, found, found + 1);
    };
    moveForward([](const game::Grant& grant) { return grant.grant_type() == game::ExtendAdFreeGrant; });
    for (const int etid : {PowerUpTimeExtend, PowerUpHint, PowerUpSwap, Coins, ResourceGems})
        moveForward([etid](const game::Grant& grant) { return grant.grant_subject_id() == etid; });
    return grants;
}

constexpr Seconds rowDuration{.5}, rowDelay{.35};

} // namespace

void IAPCelebrationDialog::Describe(platform::Description& d) {
    using Dialog = IAPCelebrationDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::rewardItems, &Dialog::OnCloseClicked>();
    d.Optional<&Dialog::textObj1, &Dialog::textObj2, &Dialog::clickCatch, &Dialog::lines>();
}

Task<bool> IAPCelebrationDialog::Display(std::vector<game::Grant> given, bool isSystemDialog, const char* layout) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = layout;
    parameters->IsSystemDialog = isSystemDialog;
    parameters->Given = Sorted(game::GetFlattenedAndOtherGrants(given));
    const std::vector<game::Grant> shown = parameters->Given;
    // CelebrateCosmetics shows cosmetics in another dialog. If there are only cosmetics, this dialog does not open.
    const bool areOnlyCosmetics = std::ranges::all_of(shown, &IsCosmetic);
    if (shown.empty() || !areOnlyCosmetics) co_await ShowForAnswer(std::move(parameters));
    co_await CelebrateCosmetics(shown, "iap", isSystemDialog);
    co_return true;
}

void IAPCelebrationDialog::Show() {
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItems, ParametersAs<Params>().Given);
    ArrangeInLines();
    for (const auto& item : rewardItems) {
        SafeSetAlpha(item->node->Get<platform::OpacityGroup>(), 0);
        item->node->SetScale(0);
    }
    SafeSetAlpha(std::array{textObj1, textObj2}, 0);
    SafeSetActive(clickCatch, true);
    WrapErrors(BeginAnimationSequence());
}

void IAPCelebrationDialog::ArrangeInLines() {
    if (lines.empty()) return;
    const auto count = std::ranges::count_if(rewardItems, [](const auto& item) { return item->node->IsActive(); });
    std::vector<int> lineSizes(lines.size());
    int shownCount = 0;
    for (const auto& item : rewardItems) {
        if (!item->node->IsActive()) continue;
        const std::size_t line = count < 3 || shownCount == 0 ? 0 : shownCount < 4 ? 1 : 2;
        item->node->SetParent(lines[line]->node.Get());
        ++lineSizes[line];
        ++shownCount;
    }
    for (std::size_t line = 0; line < lines.size(); ++line) lines[line]->ArrangeCards(lineSizes[line]);
}

Task<void> IAPCelebrationDialog::BeginAnimationSequence() {
    co_await platform::Wait(100ms);
    PlayClip("ChestOpen");
    if (textObj1) FadeTo(*textObj1, 1, {rowDuration});
    co_await platform::Wait(500ms);
    int shownCount = 0;
    for (const auto& item : rewardItems) {
        if (!item->node->IsActive()) continue;
        const auto delay = rowDelay * shownCount++;
        ScaleTo(*item->node, 1, {rowDuration, platform::Ease::OutCubic, delay});
        if (auto* group = item->node->Get<platform::OpacityGroup>()) FadeTo(*group, 1, {rowDuration, {}, delay});
    }
    SafeSetActive(clickCatch, false);
    if (textObj2) FadeTo(*textObj2, 1, {Seconds(.6), {}, rowDelay * shownCount});
}

} // namespace client
