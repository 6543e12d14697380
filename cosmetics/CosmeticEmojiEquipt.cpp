#include "cosmetics/CosmeticEmojiEquipt.h"

#include "app/GameState.h"
#include "app/util/Lists.h"
#include "cosmetics/CosmeticEmojis.h"
#include "cosmetics/CosmeticItem.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Icons.h"

namespace client {

void CosmeticEmojiWidget::Describe(platform::Description& d) {
    d.Bind<&CosmeticEmojiWidget::stateSwitch, &CosmeticEmojiWidget::iconContainer>();
    d.Optional<&CosmeticEmojiWidget::OnClicked>();
}

void CosmeticEmojiWidget::SetEmoji(int emoji) {
    etid = emoji;
    stateSwitch->SetState("emoji");
    if (const auto* cosmetic = ET::Find<game::CosmeticComponent>(etid); cosmetic && cosmetic->has_emoji_icon())
        SetImage(iconContainer, cosmetic->emoji_icon());
}

void CosmeticEmojiWidget::SetEmpty() {
    etid = 0;
    stateSwitch->SetState("empty");
}

void CosmeticEmojiWidget::OnClicked() {
    if (etid && OnSelected) OnSelected(etid);
}

void CosmeticEmojiEquiptWidget::Describe(platform::Description& d) {
    d.Bind<&CosmeticEmojiEquiptWidget::emojiGridView, &CosmeticEmojiEquiptWidget::usingEmojiItems>();
}

void CosmeticEmojiEquiptWidget::ShowEquippedEmojis() {
    const auto& equipped = GameState::Player->record.cosmetic_state().emoji_state().using_etids();
    for (int i = 0; i < int(usingEmojiItems.size()); ++i) {
        CosmeticEmojiWidget& slot = *usingEmojiItems[i];
        if (i < equipped.size())
            slot.SetEmoji(equipped[i]);
        else
            slot.SetEmpty();
        slot.OnSelected = [this](int etid) { WrapErrors(Remove(etid)); };
    }
}

void CosmeticEmojiEquiptWidget::UpdateEmojis() {
    ShowEquippedEmojis();
    const auto& equipped = GameState::Player->record.cosmetic_state().emoji_state().using_etids();
    GridItems others;
    for (const int etid : FindOfferedCosmetics(game::CosmeticType_Emoji)) {
        if (Contains(equipped, etid)) continue;
        const auto item = std::make_shared<CosmeticItemData>();
        item->Content = CosmeticItemData::CellContent::Cosmetic;
        item->Kind = game::CosmeticType_Emoji;
        item->Etid = etid;
        item->OnChanged = [self = platform::Ref(this)] {
            if (self) WrapErrors(self->RefreshAfterChoice());
        };
        others.push_back(item);
    }
    FillLastRow(others);
    emojiGridView->Init();
    emojiGridView->Populate(std::move(others));
}

platform::Task<void> CosmeticEmojiEquiptWidget::RefreshAfterChoice() {
    ShowEquippedEmojis();
    emojiGridView->Refresh();
    co_await platform::Wait(std::chrono::milliseconds(400));
    UpdateEmojis();
}

platform::Task<void> CosmeticEmojiEquiptWidget::Remove(int etid) {
    co_await Enqueue(game::CreateRemoveCosmeticEmojiCommand(etid));
    UpdateEmojis();
}

void CosmeticEmojiEquiptDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&CosmeticEmojiEquiptDialog::emojiEquiptWidget>();
}

void CosmeticEmojiEquiptDialog::Show() {
    AnswerDialog::Show();
    emojiEquiptWidget->UpdateEmojis();
}

platform::Task<bool> CosmeticEmojiEquiptDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/CosmeticEmojiEquiptDialog";
    co_await ShowForAnswer(std::move(parameters));
    co_return true;
}

} // namespace client
