#include "economy/pick_prize/PickPrizeView.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/pick_prize/PickPrizeDialogs.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/scene/Assets.h"
#include "state/Feature.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Seconds;
using platform::Task;

namespace {

const game::PickPrizeStage& Stage(int index) { return PickPrizeManager::Content()->stages(index); }

PrizeCard::Kind KindOf(const game::PickPrizeStage& stage) {
    return stage.jackpot()           ? PrizeCard::Kind::Jackpot
           : stage.tile_chance() > 0 ? PrizeCard::Kind::Exclusive
                                     : PrizeCard::Kind::Normal;
}

} // namespace

// --- The list of stages

void PickPrizeStageItem::Describe(platform::Description& d) {
    ListCell::Describe(d);
    d.Bind<&PickPrizeStageItem::stateSwitch, &PickPrizeStageItem::currentMark, &PickPrizeStageItem::numberText>();
}

void PickPrizeStageItem::RefreshCellView() {
    constexpr std::array looks{"default", "exclusive", "jackpot"};
    stateSwitch->SetState(looks[std::size_t(KindOf(Stage(dataIndex)))]);
    SafeSetActive(currentMark, dataIndex == PickPrizeManager::ShownStage());
    SafeSetText(numberText, std::to_string(dataIndex + 1));
}

int PickPrizeView::GetNumberOfCells(platform::RecyclingList&) {
    const auto* content = PickPrizeManager::Content();
    return content ? content->stages_size() : 0;
}

platform::ListCell* PickPrizeView::GetCellView(platform::RecyclingList& list, int dataIndex, int) {
    platform::ListCell& cell = list.GetCellView(*stageItemTemplate);
    cell.dataIndex = dataIndex;
    cell.RefreshCellView();
    return &cell;
}

void PickPrizeView::ScrollToStage(Seconds length) {
    stageItemScroller->JumpToDataIndex(PickPrizeManager::ShownStage(),
                                       {.scrollerOffset = .5f, .cellOffset = .5f, .timing = {length}});
}

// --- The cards

void PickPrizeView::Describe(platform::Description& d) {
    using View = PickPrizeView;
    ScreenView::Describe(d);
    d.Bind<&View::stageItemScroller, &View::stageItemTemplate, &View::stageItemSize, &View::jackpotStateSwitch,
           &View::nextJackpotLabel, &View::cardItemTemplate, &View::rewardContainer, &View::rewardItems,
           &View::collectButton, &View::backButton, &View::OnExitClicked, &View::OnHelpClicked>();
}

int PickPrizeView::NextJackpotStage() {
    const auto& stages = PickPrizeManager::Content()->stages();
    const auto next = std::find_if(stages.begin() + PickPrizeManager::ShownStage(), stages.end(),
                                   [](const auto& stage) { return stage.jackpot(); });
    return next == stages.end() ? 0 : int(next - stages.begin()) + 1;
}

void PickPrizeView::Setup() {
    if (!PickPrizeManager::Content()) return;
    const int shown = PickPrizeManager::ShownStage(), jackpot = NextJackpotStage();
    stageItemScroller->RefreshVisibleCells();
    jackpotStateSwitch->SetState(jackpot == shown + 1 ? "jackpot" : jackpot ? "default" : "none");
    SafeSetText(nextJackpotLabel, game::General, "pick_prize_next_jackpot", {{"stage", std::to_string(jackpot)}});
    const auto state = PickPrizeManager::State();
    const auto won = state.cooldown() ? std::vector<game::Grant>() : JoinRewards(state.rewards());
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewardItems, won);
    SafeSetActive(rewardContainer, !won.empty());
    SafeSetActive(backButton, shown == 0);
    SafeSetActive(collectButton, shown > 0);
    DealCards();
}

void PickPrizeView::DealCards() {
    const auto& stage = Stage(PickPrizeManager::ShownStage());
    while (int(cards.size()) < stage.cards()) {
        platform::Node& copy = platform::Copy(*cardItemTemplate->node, cardItemTemplate->node->Parent());
        copy.SetActive(true);
        auto& card = *copy.Get<PrizeCard>();
        card.picked.Add(*this, [this, index = int(cards.size())] { WrapErrors(Pick(index)); });
        cards.emplace_back(card);
    }
    for (int i = 0; i < int(cards.size()); ++i) {
        PrizeCard& card = *cards[std::size_t(i)];
        card.node->SetActive(i < stage.cards());
        card.Deal(KindOf(stage));
        card.SetPickable(true);
        card.Pulse(i == 1 || i == 2); // neighbouring cards in the two rows pulse in opposite phase
    }
}

// --- The game

void PickPrizeView::OnShowing(bool) {
    Feature::MarkOpened(game::KnownETs::FeaturePickPrize);
    if (!PickPrizeManager::Content()) return;
    stageItemTemplate->node->SetActive(false);
    stageItemScroller->SetDataSource(*this);
    stageItemScroller->ReloadData();
    ScrollToStage({});
    Setup();
    WrapErrors(OpenDialogForState());
}

Task<void> PickPrizeView::OpenDialogForState() {
    const auto state = PickPrizeManager::State();
    if (!state.cooldown() && state.stage() > 0) {
        if (state.lost())
            co_await AskToContinue();
        else if (game::IsComplete(state, *PickPrizeManager::Content()))
            co_await Leave();
        co_return;
    }
    if (PickPrizeManager::IsUnlocked())
        co_await HowToPlayDialog::DisplayOnce(PickPrizeTutorial, "has_seen_pick_prize_tutorial");
    if (co_await PickPrizeLandingDialog::Display())
        Setup();
    else
        Back();
}

Task<void> PickPrizeView::Pick(int index) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    auto faces = co_await ServiceLocator::PickPrize->PickNextReward();
    if (faces.empty()) co_return;
    const bool isLost = !faces[0];
    co_await TurnCards(index, std::move(faces));
    if (isLost && !co_await AskToContinue()) co_return;
    if (game::IsComplete(PickPrizeManager::State(), *PickPrizeManager::Content())) co_return co_await Leave();
    Setup();
    ScrollToStage(.5s);
}

Task<void> PickPrizeView::TurnCards(int picked, PickPrizeManager::Faces faces) {
    PlayClip("DailyBonusCardFlip");
    co_await cards[std::size_t(picked)]->TurnOver(faces[0], .5s);
    cards[std::size_t(picked)]->Flash();
    PlayClip(faces[0] ? "DailyBonusReveal" : "LetterScoreIncorrect");
    co_await platform::Wait(400ms);
    std::vector<Task<void>> others;
    std::size_t nextFace = 1;
    for (std::size_t i = 0; i < cards.size() && nextFace < faces.size(); ++i)
        if (int(i) != picked && cards[i]->node->IsActive()) {
            others.push_back(cards[i]->TurnOver(faces[nextFace++], .4s));
            cards[i]->Fade(.4s);
        }
    for (const auto& other : others) co_await other;
    co_await platform::Wait(1s);
}

Task<bool> PickPrizeView::AskToContinue() {
    if (co_await PickPrizeLoseDialog::Display(JoinRewards(PickPrizeManager::State().rewards()))) {
        Setup();
        co_return true;
    }
    co_await Leave();
    co_return false;
}

Task<void> PickPrizeView::AskToLeave() {
    const int jackpot = NextJackpotStage(), stage = PickPrizeManager::State().stage();
    if (!co_await PickPrizeExitDialog::Display(jackpot ? jackpot - stage - 1 : -1)) co_await Leave();
}

Task<void> PickPrizeView::Leave() {
    const auto state = PickPrizeManager::State();
    if (state.stage() < 1) co_return Back(); // the player has won nothing, so leaving starts no cooldown
    co_await ServiceLocator::PickPrize->Exit();
    if (!state.lost()) {
        const auto won = JoinRewards(state.rewards());
        co_await ChestOpenedDialog::Display(won);
        co_await CelebrateCosmetics(won, "pick_prize", false);
    }
    Back();
}

void PickPrizeView::OnExitClicked() {
    if (isBusy) return;
    if (PickPrizeManager::ShownStage() > 0)
        WrapErrors(AskToLeave());
    else
        Back();
}

void PickPrizeView::OnHelpClicked() {
    if (!isBusy) WrapErrors(HowToPlayDialog::Display(PickPrizeTutorial));
}

bool PickPrizeView::OnEscapePressed() {
    // In a stage with a jackpot, the back key does nothing, so that the player does not leave by accident. The exit
    // button still works.
    if (const int shown = PickPrizeManager::ShownStage(); shown == 0 || !Stage(shown).jackpot()) OnExitClicked();
    return true;
}

} // namespace client
