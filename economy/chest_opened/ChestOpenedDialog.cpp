#include "economy/chest_opened/ChestOpenedDialog.h"

#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "platform/motion/AnimationPlayer.h"
#include "platform/motion/Move.h"
#include "platform/scene/Arrangers.h"
#include "platform/widgets/ScrollView.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Node, platform::Ease, platform::Task;

namespace {

struct ChestOpenedParameters : AnswerDialogParams<bool> {
    ChestOpenedDialog::Grants resourceGrants;
    std::function<void()> WatchAgainButtonCallback;
    std::string CustomHeaderText, Word;
    std::optional<game::Grant> LeagueBoosterGrant;
};

constexpr int maxRewardsBesideChest = 9; // with more rewards, the scrolling overlay without a chest opens instead

bool HasTooManyForChest(const ChestOpenedDialog::Grants& grants) {
    return std::ranges::count_if(grants, &ChestOpenedRewardItem::CanShow) > maxRewardsBesideChest;
}

/// Merges grants of the same resource if there are too many to show beside a chest.
ChestOpenedDialog::Grants MergeGrants(ChestOpenedDialog::Grants grants) {
    if (!HasTooManyForChest(grants)) return grants;
    ChestOpenedDialog::Grants sums;
    for (game::Grant& grant : grants) {
        const auto same = std::ranges::find_if(sums, [&](const game::Grant& sum) {
            return sum.grant_type() == game::ResourceGrant && grant.grant_type() == game::ResourceGrant &&
                   sum.grant_subject_id() == grant.grant_subject_id();
        });
        if (same == sums.end())
            sums.push_back(std::move(grant));
        else
            same->set_grant_amount(same->grant_amount() + grant.grant_amount());
    }
    return sums;
}

std::shared_ptr<ChestOpenedParameters> CreateParameters(const char* asset, ChestOpenedDialog::Grants grants,
                                                        bool isSystemDialog) {
    auto parameters = std::make_shared<ChestOpenedParameters>();
    parameters->AssetName = asset;
    parameters->IsSystemDialog = isSystemDialog;
    parameters->resourceGrants = MergeGrants(std::move(grants));
    return parameters;
}

} // namespace

Task<bool> ChestOpenedDialog::Display(Grants grants, bool isSystemDialog, std::string customHeader) {
    auto parameters = CreateParameters("UI/Dialogs/ChestOpenedDialog", std::move(grants), isSystemDialog);
    if (HasTooManyForChest(parameters->resourceGrants)) parameters->AssetName = "UI/Dialogs/RewardsOverlayDialog";
    parameters->CustomHeaderText = std::move(customHeader);
    return ShowForAnswer(std::move(parameters));
}

Task<bool> ChestOpenedDialog::DisplayWithWatchAgain(Grants grants, std::function<void()> onWatchAgain,
                                                    bool isSystemDialog) {
    auto parameters = CreateParameters("UI/Dialogs/ChestOpenedDialog", std::move(grants), isSystemDialog);
    parameters->WatchAgainButtonCallback = std::move(onWatchAgain);
    return ShowForAnswer(std::move(parameters));
}

Task<bool> ChestOpenedDialog::DisplayAsOverlay(Grants grants, bool isSystemDialog, std::string customHeader,
                                               std::optional<game::Grant> leagueBooster) {
    auto parameters = CreateParameters(leagueBooster ? "UI/Dialogs/RewardsOverlayDialogWithLeagueBooster"
                                                     : "UI/Dialogs/RewardsOverlayDialog",
                                       std::move(grants), isSystemDialog);
    parameters->CustomHeaderText = std::move(customHeader);
    parameters->LeagueBoosterGrant = std::move(leagueBooster);
    return ShowForAnswer(std::move(parameters));
}

Task<bool> ChestOpenedDialog::DisplayAsTravelWorldChest(Grants grants, bool isSystemDialog) {
    return ShowForAnswer(CreateParameters("UI/Dialogs/TravelWorldRewardDialog", std::move(grants), isSystemDialog));
}

Task<bool> ChestOpenedDialog::DisplayAsWordlyReward(Grants grants, std::string word, bool isSystemDialog) {
    auto parameters = CreateParameters("UI/Wordly/WordlyRewardDialog", std::move(grants), isSystemDialog);
    parameters->Word = std::move(word);
    return ShowForAnswer(std::move(parameters));
}

void ChestOpenedDialog::Describe(platform::Description& d) {
    using Dialog = ChestOpenedDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::rewardItemTemplate, &Dialog::rewardItemAnimFrom, &Dialog::OnCloseClicked>();
    d.Optional<&Dialog::rewardItemContainer, &Dialog::rewardItemContainer2, &Dialog::headerSwitch,
               &Dialog::customHeader, &Dialog::ButtonLayouts, &Dialog::chestAnimator, &Dialog::rewardItemContainer3,
               &Dialog::rewardItemContainerGrid, &Dialog::rewardItemContainerScroll, &Dialog::leagueBoosterContainer,
               &Dialog::CloseContainer, &Dialog::chestLight, &Dialog::rays, &Dialog::gift, &Dialog::reward,
               &Dialog::word, &Dialog::openChest, &Dialog::minItemsToScroll, &Dialog::autoCloseAfterRewardsSeconds,
               &Dialog::OnW2EClicked>();
}

ChestOpenedDialog::Grants ChestOpenedDialog::MoveMainRewardsFirst(Grants grants) {
    using namespace game::KnownETs;
    auto next = grants.begin();
    for (const int etid : {Coins, ResourceGems, PowerUpTimeExtend, PowerUpHint, PowerUpSwap}) {
        const auto found = std::find_if(next, grants.end(),
                                        [&](const game::Grant& grant) { return grant.grant_subject_id() == etid; });
        if (found != grants.end()) std::rotate(next++, found, found + 1);
    }
    return grants;
}

void ChestOpenedDialog::Show() {
    auto& parameters = ParametersAs<ChestOpenedParameters>();
    const std::string& header = parameters.CustomHeaderText;
    SafeSetState(headerSwitch, header.empty() ? "default" : "custom");
    SafeSetText(customHeader, header);
    SafeSetState(ButtonLayouts, parameters.WatchAgainButtonCallback ? "w2e" : "normal");

    if (word) word->SetWord(parameters.Word);

    Grants shown = MoveMainRewardsFirst(parameters.resourceGrants);
    std::erase_if(shown, [](const game::Grant& grant) { return !ChestOpenedRewardItem::CanShow(grant); });
    const std::vector<Item> items = MakeItems(int(shown.size()));
    ChestOpenedRewardItem::PopulateItemsFromGrants(items, shown);
    if (parameters.LeagueBoosterGrant && leagueBoosterContainer) {
        const Item booster = MakeItemIn(*leagueBoosterContainer);
        booster->node->SetActive(booster->Render(*parameters.LeagueBoosterGrant));
    }
    rewardItemTemplate->node->SetActive(false);
    WrapErrors(BeginAnimationSequence(items));
}

std::vector<ChestOpenedDialog::Item> ChestOpenedDialog::MakeItems(int count) {
    const auto hasGrid = bool(rewardItemContainerGrid);
    SafeSetActive(std::array{rewardItemContainer, rewardItemContainer2, rewardItemContainer3}, false);
    SafeSetActive(rewardItemContainerGrid, hasGrid);

    // Without a grid, the first row holds only two of 4 or 5 rewards, so that the second row never holds just one.
    const int firstRowSize = count == 4 || count == 5 ? 2 : 3;
    if (auto* grid = hasGrid ? rewardItemContainerGrid->Get<platform::Grid>() : nullptr) {
        const float availableWidth = rewardItemContainerScroll ? rewardItemContainerScroll->node->Size().x : 0;
        const int maxColumns =
            count > maxRewardsBesideChest ? int(availableWidth / (grid->cellSize.x + grid->spacing.x)) : 3;
        grid->columns = std::clamp(count, 1, count == 4 ? 2 : std::max(3, maxColumns));
    }
    SafeSetActive(rays, count <= 3); // with more rewards, the rays overlap and look like stripes
    SafeSetActive(gift, count <= 6); // with more rewards, a third row takes the place of the gift
    std::vector<Item> items;
    for (int i = 0; i < count; ++i) {
        Node& row = hasGrid                          ? *rewardItemContainerGrid
                    : i < firstRowSize               ? *rewardItemContainer
                    : i < 6 || !rewardItemContainer3 ? *rewardItemContainer2
                                                     : *rewardItemContainer3;
        row.SetActive(true);
        items.push_back(MakeItemIn(row));
    }
    for (const Item& item : items) item->node->GetOrAdd<platform::OpacityGroup>().opacity = 0;
    if (reward) { // with fewer than three rows, centres them vertically
        constexpr float rowHeight = 452;
        const int rows = count <= firstRowSize ? 1 : count <= 6 ? 2 : 3;
        reward->SetAnchoredPosition({0, -rowHeight / 2 * float(3 - rows)});
    }
    if (hasGrid && rewardItemContainerScroll) {
        rewardItemContainerScroll->SetEnabled(count >= minItemsToScroll);
        node->LayoutNow();
        if (count >= minItemsToScroll) rewardItemContainerScroll->SetNormalizedPosition({.5f, 1});
    }
    return items;
}

/// Adds an item to the row, inside a placeholder. The row positions only the placeholder, so that the item can move
/// freely.
ChestOpenedDialog::Item ChestOpenedDialog::MakeItemIn(Node& row) {
    Node& placeholder = Node::Create("placeholder", &row);
    placeholder.SetSize(rewardItemTemplate->node->Size());
    Node& item = Copy(*rewardItemTemplate->node, &placeholder);
    item.SetActive(true);
    item.SetAnchors({.5f, .5f}, {.5f, .5f});
    item.SetAnchoredPosition({});
    return *item.Get<ChestOpenedRewardItem>();
}

void ChestOpenedDialog::OpenChest() {
    if (openChest && chestAnimator) chestAnimator->node->Get<platform::Image>()->sprite = openChest;
    if (!chestLight) return;
    chestLight->node->SetActive(true);
    chestLight->opacity = 0;
    FadeTo(*chestLight, 1, {.3s});
    RotateBy(*chestLight->node, 30, {3s, Ease::OutCubic});
}

Task<void> ChestOpenedDialog::BeginAnimationSequence(std::vector<Item> items) {
    SafeSetAlpha(CloseContainer, 0);
    if (chestAnimator) chestAnimator->SetEnabled(true);
    co_await platform::Wait(300ms);
    PlayClip("ChestOpen");
    co_await platform::Wait(500ms);
    OpenChest();
    // With more than three rewards, the intervals are shorter, so that the last reward starts to move after 0.9 s.
    const platform::Seconds interval =
        items.size() > 3 ? platform::Seconds(.9 / double(items.size() - 1)) : platform::Seconds(.45);
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (!items[i] || !rewardItemAnimFrom) continue;
        Node& item = *items[i]->node;
        const platform::Seconds delay = double(i) * interval;
        item.SetWorldPosition(rewardItemAnimFrom->WorldPosition());
        MoveXTo(item, 0, {.75s, Ease::Linear, delay});
        MoveYTo(item, 0, {.75s, Ease::OutCubic, delay});
        FadeTo(*item.Get<platform::OpacityGroup>(), 1, {.5s, {}, delay});
    }
    // Waits until all rewards have started to move, but at least one second. Then shows the close button.
    const platform::Seconds closeButtonDelay = double(items.size()) * interval;
    co_await platform::Wait(std::max(1000ms, std::chrono::milliseconds(int(closeButtonDelay.count() * 1000))));
    if (CloseContainer) FadeTo(*CloseContainer, 1, {.6s});
    if (autoCloseAfterRewardsSeconds <= 0) co_return;
    co_await platform::Wait(std::chrono::milliseconds(int(autoCloseAfterRewardsSeconds * 1000)));
    Close();
}

void ChestOpenedDialog::OnW2EClicked() {
    if (const auto watchAgain = ParametersAs<ChestOpenedParameters>().WatchAgainButtonCallback) watchAgain();
    Close();
}

void ChestOpenedDialog::Close() {
    answer = true;
    AnswerDialog::Close();
}

} // namespace client
