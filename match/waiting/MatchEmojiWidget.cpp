#include "match/waiting/MatchEmojiWidget.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "cosmetics/CosmeticEmojiEquipt.h"
#include "cosmetics/CosmeticsManager.h"
#include "platform/input/Input.h"
#include "platform/motion/Move.h"
#include "state/LivePlayer.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ease;
using platform::Task;

void MatchEmojiWidget::Describe(platform::Description& d) {
    d.Bind<&MatchEmojiWidget::emojiButton, &MatchEmojiWidget::sentEmojiContainer, &MatchEmojiWidget::sentLabelContainer,
           &MatchEmojiWidget::mutedIndicator, &MatchEmojiWidget::emojiContainer, &MatchEmojiWidget::sentEmojiWidget,
           &MatchEmojiWidget::emojiWidgets, &MatchEmojiWidget::muteStateSwitch, &MatchEmojiWidget::ToggleList,
           &MatchEmojiWidget::OnMuteToggled, &MatchEmojiWidget::OnGetMoreSelected>();
}

void MatchEmojiWidget::OnCreated() {
    for (const auto& widget : emojiWidgets) widget->OnSelected = [this](int etid) { Select(etid); };
}

void MatchEmojiWidget::OnFrame() {
    if (platform::Input::Get().IsTouchedOutside({&*node})) emojiContainer->SetActive(false);
}

void MatchEmojiWidget::SetVisible(bool visible, std::string newSource) {
    source = std::move(newSource);
    if (node->IsActive() != visible) {
        CancelTasks(std::array<Object*, 1>{this});
        emojiContainer->SetActive(false);
        mutedIndicator->opacity = sentEmojiContainer->opacity = sentLabelContainer->opacity = 0;
        emojiButton->opacity = 1;
        emojiButton->interactable = true;
    }
    node->SetActive(visible);
}

void MatchEmojiWidget::UpdateMuteSwitch() {
    muteStateSwitch->SetState(ServiceLocator::CosmeticsManager->IsEmojiesMuted() ? "muted" : "default");
}

void MatchEmojiWidget::ToggleList() {
    emojiContainer->SetActive(!emojiContainer->IsActive());
    if (!emojiContainer->IsActive()) return;
    Stats::Count(StatsAction::emoji_open_dropdown, {{StatsProp::trigger, source}});
    UpdateMuteSwitch();
    UpdateList();
}

void MatchEmojiWidget::UpdateList() {
    const auto& selectedEmojis = GameState::Player->record.cosmetic_state().emoji_state().using_etids();
    for (size_t i = 0; i < emojiWidgets.size(); ++i)
        if (int(i) < selectedEmojis.size())
            emojiWidgets[i]->SetEmoji(selectedEmojis[int(i)]);
        else
            emojiWidgets[i]->SetEmpty();
}

void MatchEmojiWidget::Select(int etid) {
    if (etid && ServiceLocator::CosmeticsManager->IsEmojiesMuted())
        WrapErrors(PlayMutedIndicator());
    else if (OnSelected)
        OnSelected(etid, source);
}

Task<void> MatchEmojiWidget::PlayMutedIndicator() {
    co_await FadeTo(*mutedIndicator, 1, {300ms});
    co_await platform::Wait(2s);
    co_await FadeTo(*mutedIndicator, 0, {300ms});
}

Task<void> MatchEmojiWidget::ToggleMute() {
    co_await ServiceLocator::CosmeticsManager->SetEmojiesMuted(!ServiceLocator::CosmeticsManager->IsEmojiesMuted());
    UpdateMuteSwitch();
    if (ServiceLocator::CosmeticsManager->IsEmojiesMuted()) co_await PlayMutedIndicator();
}

void MatchEmojiWidget::SetSent(int etid) {
    sentEmojiWidget->SetEmoji(etid);
    emojiContainer->SetActive(false);
    if (node->IsActiveInTree()) WrapErrors(PlaySent());
}

Task<void> MatchEmojiWidget::PlaySent() {
    emojiButton->interactable = false;
    co_await FadeTo(*emojiButton, 0, {250ms});
    sentEmojiContainer->node->SetScale(0);
    FadeTo(*sentEmojiContainer, 1, {300ms});
    co_await ScaleTo(*sentEmojiContainer->node, 1, {300ms, Ease::OutBack});
    platform::Node& label = *sentLabelContainer->node;
    label.SetAnchoredPosition({100, label.AnchoredPosition().y});
    FadeTo(*sentLabelContainer, 1, {400ms});
    co_await MoveXTo(label, 0, {500ms, Ease::OutCubic});
    co_await platform::Wait(1s);
    MoveXTo(label, -100, {500ms, Ease::OutCubic});
    FadeTo(*sentLabelContainer, 0, {500ms});
    FadeTo(*sentEmojiContainer, 0, {500ms});
    co_await ScaleTo(*sentEmojiContainer->node, 0, {500ms});
    emojiButton->interactable = true;
    co_await FadeTo(*emojiButton, 1, {250ms});
}

} // namespace client
