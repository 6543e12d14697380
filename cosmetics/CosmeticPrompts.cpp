#include "cosmetics/CosmeticPrompts.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticEmojis.h"
#include "cosmetics/CosmeticsInventoryView.h"
#include "cosmetics/CosmeticsManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/Icons.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using game::KnownETs::TileStyleIntroFirstOption;
using game::KnownETs::TileStyleIntroSecondOption;

namespace {
constexpr const char* reminderFlag = "gem_personalization_reminder";
}

void TileStyleIntroDialog::Describe(platform::Description& d) {
    using Dialog = TileStyleIntroDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Option1SelectedState, &Dialog::Option2SelectedState, &Dialog::Option3SelectedState,
           &Dialog::OnOptionOneClicked, &Dialog::OnOptionTwoClicked, &Dialog::OnOptionThreeClicked,
           &Dialog::OnOkClicked>();
}

platform::Task<bool> TileStyleIntroDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/TileStyleIntroDialog";
    parameters->IsSystemDialog = true;
    co_await ShowForAnswer(std::move(parameters));
    co_return true;
}

void TileStyleIntroDialog::Show() {
    WrapErrors(Enqueue(game::CreateTileStyleIntroViewedCommand())); // this command gives the player both tile styles
    Select(currentlySelectedETID);
}

void TileStyleIntroDialog::Select(int tileEtid) {
    currentlySelectedETID = tileEtid;
    Option1SelectedState->SetActive(tileEtid == 0);
    Option2SelectedState->SetActive(tileEtid == TileStyleIntroFirstOption);
    Option3SelectedState->SetActive(tileEtid == TileStyleIntroSecondOption);
}
void TileStyleIntroDialog::OnOptionTwoClicked() { Select(TileStyleIntroFirstOption); }
void TileStyleIntroDialog::OnOptionThreeClicked() { Select(TileStyleIntroSecondOption); }

void TileStyleIntroDialog::OnOkClicked() {
    WrapErrors(ServiceLocator::CosmeticsManager->UseCosmetic(currentlySelectedETID, game::CosmeticType_Tile));
    CloseWith(true);
    // Starts a match, so that the player can try the tiles.
    HomeEntries::Get().OpenFeature(game::KnownETs::NewMatchBtnFeature, "random");
}

void GemPersonalizationReminderDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&GemPersonalizationReminderDialog::OnOkayClicked>();
}

platform::Task<bool> GemPersonalizationReminderDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/GemPersonalizationReminderDialog";
    co_await ShowForAnswer(std::move(parameters));
    co_return true;
}

void GemPersonalizationReminderDialog::Show() {
    WrapErrors(Enqueue(game::CreateSetFlagCommand(reminderFlag, 1)));
    AnswerDialog::Show();
}

void GemPersonalizationReminderDialog::OnOkayClicked() {
    CloseWith(true);
    ShowCosmeticInventoryView("reminder_dialog");
}

void LtoAvatarsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&LtoAvatarsDialog::icons, &LtoAvatarsDialog::ltoTimeLabel, &LtoAvatarsDialog::OnOkayClicked>();
}

platform::Task<bool> LtoAvatarsDialog::Display() {
    Stats::Count(StatsAction::avatars_new_popup);
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/LtoAvatarsDialog";
    co_await ShowForAnswer(std::move(parameters));
    co_return true;
}

void LtoAvatarsDialog::Show() {
    AnswerDialog::Show();
    const auto avatars = ServiceLocator::CosmeticsManager->GetActiveLtoAvatars();
    for (size_t i = 0; i < icons.size(); ++i) {
        icons[i]->SetActive(i < avatars.size());
        if (i < avatars.size()) SetImage(icons[i], ET::Find<game::CosmeticComponent>(avatars[i])->avatar_icon());
    }
    if (const auto end = CosmeticsManager::LimitedAvatarsEnd())
        ltoTimeLabel->Show({.End = *end, .Format = &TimeLeftLabel::TwoParts});
}

void LtoAvatarsDialog::OnOkayClicked() {
    CloseWith(true);
    ShowCosmeticInventoryView("lto_avatar_dialog");
}

bool IsPersonalizationReminderDue() {
    return GetExperimentVariant(ExperimentNames::GemPersonalizeReminder) >= 1 &&
           Feature::IsUnlocked(game::KnownETs::FeatureCosmeticAvatars) &&
           !game::CheckFlag(GameState::Player->record, reminderFlag);
}

void ShowCosmeticInventoryView(const std::string& source, const std::string& tab) {
    auto parameters = std::make_shared<CosmeticsInventoryView::Params>();
    parameters->source = source;
    parameters->tab = tab;
    if (BaseScene* scene = ServiceLocator::UI->ActiveScene())
        WrapErrors(scene->BeginShowScreenAsync(CosmeticsInventoryView::ScreenId, parameters));
}

} // namespace client
