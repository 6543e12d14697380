#include "economy/points_chest/PointsChestRewardPickDialog.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "economy/points_chest/PointsChestManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Seconds;
using platform::Task;

Task<bool> PointsChestRewardPickDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/PointsChestRewardPickDialog");
}

void PointsChestRewardPickDialog::Describe(platform::Description& d) {
    using Dialog = PointsChestRewardPickDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::stateSwitch, &Dialog::chestImage, &Dialog::pickAmountText, &Dialog::cards, &Dialog::rays,
           &Dialog::OnOpenClicked, &Dialog::Close>();
}

void PointsChestRewardPickDialog::Show() {
    answer = true;
    for (int index = 0; index < int(cards.size()); ++index) {
        cards[std::size_t(index)]->Deal();
        cards[std::size_t(index)]->picked.Add(*this, [this, index] { WrapErrors(Pick(index)); });
    }
    const auto* content = PointsChestManager::Content();
    if (!content) return;
    const auto chest = PointsChestManager::State();
    for (int i = 0; i < chest.picked_indices_size(); ++i)
        if (const auto index = std::size_t(chest.picked_indices(i)); index < cards.size()) {
            cards[index]->ShowFace(chest.picked_grants(i));
            rays[index]->SetOpacity(1);
        }
    stateSwitch->SetState(chest.picked_indices().empty() ? "initial" : "pick");
    SafeSetSprite(chestImage, PointsChestManager::PictureOf(game::ReachedTier(*content, chest.points())));
    ShowPicksLeft();
    PlayClip("AwardPopup");
}

void PointsChestRewardPickDialog::ShowPicksLeft() {
    const int left = PointsChestManager::State().reward_picks_left();
    SafeSetText(pickAmountText, game::General, left == 1 ? "points_chest_pick" : "points_chest_pick_plural",
                {{"amount", std::to_string(left)}});
}

Task<void> PointsChestRewardPickDialog::DealCards() {
    const ReentrancyGuard guard(isDealing);
    if (!guard) co_return;
    PlayClip("ChestOpen");
    stateSwitch->SetState("pick");
    node->LayoutNow(); // the cards have just become active and have no positions yet
    const platform::Vec3 middle = cards[cards.size() / 2]->node->WorldPosition();
    std::vector<Task<void>> flights;
    for (const auto& card : cards) flights.push_back(card->FlyIn(middle, {.5s, platform::Ease::OutCubic}));
    for (const auto& flight : flights) co_await flight;
}

Task<void> PointsChestRewardPickDialog::Pick(int index) {
    const auto& card = cards[std::size_t(index)];
    if (isDealing || card->IsFaceUp()) co_return;
    const auto reward = co_await ServiceLocator::PointsChest->PickReward(index);
    const bool isOver = !PointsChestManager::CanOpenChest();
    if (!isOver) ShowPicksLeft();
    if (reward) {
        PlayClip("DailyBonusCardFlip");
        FadeTo(*rays[std::size_t(index)], 1, {.4s});
        co_await card->TurnOver(*reward, .4s);
    }
    if (!isOver) co_return;
    for (const auto& other : cards)
        if (!other->IsFaceUp()) other->Fade(.5s);
    stateSwitch->SetState("done");
}

void PointsChestRewardPickDialog::Close() {
    if (!isDealing) AnswerDialog::Close();
}

} // namespace client
