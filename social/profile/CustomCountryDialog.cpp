#include "social/profile/CustomCountryDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "services/social/GameProfileManager.h"
#include "services/social/SocialManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/loading/LoadingCover.h"

namespace game {

PlayerCommand CreateSetCustomCountryCommand(std::string countryCode, bool shouldHide) {
    SetCustomCountryCommand payload;
    payload.set_country(std::move(countryCode));
    payload.set_should_hide(shouldHide);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SetCustomCountryCommand& command, CommandScope& scope) {
    scope.player.record.set_custom_country(command.country());
    scope.player.record.set_hide_country(command.should_hide());
    return OkResult();
}

void AddCustomCountryCommand(CommandTable& commands) { commands.Add<SetCustomCountryCommand>(); }

} // namespace game

namespace client {

void RegionOptions::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&RegionOptions::RegionName>();
}

void CountryOptionCell::Half::Describe(platform::Description& d) {
    d.Bind<&Half::Item, &Half::SelectedState, &Half::Flag, &Half::CountryName>();
}

void CountryOptionCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&CountryOptionCell::Halves, &CountryOptionCell::OnClick1, &CountryOptionCell::OnClick2>();
}

void CountryOptionCell::Refresh() {
    const auto& row = DataAs<CountryOptionCellData>();
    for (size_t i = 0; i < Halves.size(); ++i) {
        const CountryOption* option = row.Options[i];
        Halves[i].Item->SetActive(option);
        if (!option) continue;
        Halves[i].Flag->sprite = option->Sprite;
        Halves[i].CountryName->SetText(option->CountryName);
        Halves[i].SelectedState->SetActive(row.IsSelected(*option));
    }
}

void CountryOptionCell::SelectCountry(int half) {
    const auto& row = DataAs<CountryOptionCellData>();
    if (row.Options[half]) row.OnSelected(*row.Options[half]);
}

void CustomCountryDialog::Describe(platform::Description& d) {
    using Dialog = CustomCountryDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Contents, &Dialog::HiddenCheckmark, &Dialog::SaveButton, &Dialog::OnHideTapped,
           &Dialog::SaveClicked>();
}

platform::Task<bool> CustomCountryDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/CustomCountryDialog"); }

void CustomCountryDialog::Show() {
    AnswerDialog::Show();
    const game::Player& player = GameState::Player->record;
    selectedCountry = player.custom_country();
    if (selectedCountry.empty() && ServiceLocator::Social) selectedCountry = ServiceLocator::Social->Me().Country;
    savedCountry = selectedCountry;
    shouldHide = wasHidden = player.hide_country();
    HiddenCheckmark->SetActive(shouldHide);
    RenderSaveButton();
    PopulateCountries();
}

void CustomCountryDialog::PopulateCountries() {
    ListItems rows;
    for (const Region& region : GetCountryOptions()) {
        const auto header = std::make_shared<RegionCellData>();
        header->RegionName = region.RegionName;
        rows.push_back(header);
        for (size_t i = 0; i < region.Options.size(); i += 2) {
            const auto row = std::make_shared<CountryOptionCellData>();
            row->Options[0] = &region.Options[i];
            if (i + 1 < region.Options.size()) row->Options[1] = &region.Options[i + 1];
            row->IsSelected = [this](const CountryOption& option) { return option.CountryCode == selectedCountry; };
            row->OnSelected = [this](const CountryOption& option) {
                selectedCountry = option.CountryCode;
                Contents->Refresh();
                RenderSaveButton();
            };
            rows.push_back(row);
        }
    }
    Contents->RegisterCell<RegionCellData, RegionOptions>();
    Contents->RegisterCell<CountryOptionCellData, CountryOptionCell>();
    Contents->Init();
    Contents->Populate(std::move(rows));
}

void CustomCountryDialog::OnHideTapped() {
    shouldHide = !shouldHide;
    HiddenCheckmark->SetActive(shouldHide);
    RenderSaveButton();
}

void CustomCountryDialog::RenderSaveButton() {
    SaveButton->interactable = shouldHide != wasHidden || selectedCountry != savedCountry;
}

platform::DetachedTask<void> CustomCountryDialog::Save() {
    const std::string country = selectedCountry;
    const bool isHidden = shouldHide;
    const LoadingCover cover("guild_edit_loading_screen");
    co_await Enqueue(game::CreateSetCustomCountryCommand(country, isHidden));
    if (ServiceLocator::GameProfileManager) co_await ServiceLocator::GameProfileManager->UpdateProfileMeta(true);
    if (node) CloseWith(true);
}

} // namespace client
