#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

class ProfileEditor;

/// A picture that the player may choose.
struct AvatarOptionCellData : GridCellData {
    enum class OptionType { Canned, Url, Custom, CustomSet, Worn };
    OptionType Type = OptionType::Canned;
    /// The name of an avatar, a URL, "profile_picture" for the uploaded one, "worn" for the cosmetic avatar in use, or
    /// empty to upload one.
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
    /// Begins with the current name, or a proposed one.
    void Begin(std::string proposedName = {});
    bool offersUpload = false;
    bool isNameGenerated = false; // the name was generated: the first tap clears it
    /// Sends the changes. Returns whether that has worked, and shows an error if not.
    platform::DetachedTask<bool> Submit();

    bool IsSelected(const AvatarOptionCellData& option) const {
        return option.Option == selectedOption && option.Type != AvatarOptionCellData::OptionType::CustomSet;
    }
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
    std::string originalName, initialName, originalAvatar;
    std::string selectedOption,
        newAvatarUrl; // as in the grid, and as sent to the service; the latter is empty if unchanged
    bool isBusy = false;
};

} // namespace client
