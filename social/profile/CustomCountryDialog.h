#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "state/Commands.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/localization/CountryList.h"

namespace game {

/// Sets the country on the player's profile, and whether to hide it. An empty code selects the country where the player
/// is.
PlayerCommand CreateSetCustomCountryCommand(std::string countryCode, bool shouldHide);
void AddCustomCountryCommand(CommandTable& commands);

} // namespace game

namespace client {

/// The heading above the countries of a region.
struct RegionCellData : ListCellData {
    std::string RegionName;
};
class RegionOptions : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override { RegionName->SetText(DataAs<RegionCellData>().RegionName); }

    platform::Ref<platform::Text> RegionName;
};

/// A row with two countries. The second is null if the number of countries is odd.
struct CountryOptionCellData : ListCellData {
    const CountryOption* Options[2]{};
    std::function<bool(const CountryOption&)> IsSelected;
    std::function<void(const CountryOption&)> OnSelected;
};
class CountryOptionCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    struct Half {
        platform::Ref<platform::Node> Item, SelectedState;
        platform::Ref<platform::Image> Flag;
        platform::Ref<platform::Text> CountryName;
        static void Describe(platform::Description& d);
    };
    void OnNewDataReceived() override { Refresh(); }
    void Refresh() override;
    void OnClick1() { SelectCountry(0); }
    void OnClick2() { SelectCountry(1); }
    void SelectCountry(int half);

    std::vector<Half> Halves;
};

/// Lets the player choose a flag, or hide it.
class CustomCountryDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void PopulateCountries();
    void OnHideTapped();
    void RenderSaveButton();
    void SaveClicked() { WrapErrors(Save()); }
    platform::DetachedTask<void> Save();

    platform::Ref<ScrollingListMultiView> Contents;
    platform::Ref<platform::Node> HiddenCheckmark;
    platform::Ref<platform::OpacityGroup> SaveButton;
    std::string selectedCountry, savedCountry;
    bool shouldHide = false, wasHidden = false;
};

} // namespace client
