#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

class ProfileEditor;

/// One of the options for the player's picture: a picture, or the button that uploads a new one.
struct AvatarOptionCellData : GridCellData {
    enum class OptionType { Canned, Url, Custom, CustomSet, Worn };
    OptionType Type = OptionType::Canned;
    /// An avatar's name, a URL, "profile_picture" or "worn"; empty for the option that uploads a new picture.
    std::string Option;
    platform::Ref<ProfileEditor> Editor;
};

class AvatarOptionCell : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClick();

    platform::Ref<platform::Node> ImageContainer, SelectedState, SetCustomState;
};

/// Edits the player's name and picture.
class ProfileEditor : public platform::Component {
public:
    /// Shows the player's current picture, and a name to edit: `proposedName` or, if that is empty, the current name.
    /// If the service has refused a new name, shows that name and the reason instead.
    void LoadCurrentProfile(std::string proposedName = {});
    bool offersUpload = false;
    bool isNameGenerated = false; // the name is a generated default, so a tap on the field clears it
    /// Sends the changes to the service. Returns true if this succeeds or if nothing has changed. Otherwise shows an
    /// error and returns false.
    platform::DetachedTask<bool> Submit();

    bool IsSelected(const AvatarOptionCellData& option) const {
        return option.Option == selectedOption && option.Type != AvatarOptionCellData::OptionType::CustomSet;
    }
    /// Called when the player taps a picture. Selects the picture, or lets the player upload a new one.
    void OnPlayerProfileSelected(const AvatarOptionCellData& option);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void SelectCurrentPicture();
    void PopulateAvatarOptions();
    platform::DetachedTask<void> Upload();

    platform::Ref<ScrollingGridView> AvatarOptions;
    platform::Ref<platform::TextField> InputText;
    platform::Ref<platform::Text> ErrorText;
    std::string originalName, initialName, originalOption;
    /// `selectedOption` is the selected picture, in the format of AvatarOptionCellData::Option. `newAvatarUrl` is the
    /// value to send to the service. If it is empty, the service keeps the picture.
    std::string selectedOption, newAvatarUrl;
    bool isBusy = false;
};

} // namespace client
