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
    /// The name of one of the game's, an address, "profile_picture" for his own, "worn" for the one of his wardrobe
    /// that he wears, or nothing: he uploads one.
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

/// The name and the picture that a player goes by, wherever he may change them.
class ProfileEditor : public platform::Component {
public:
    /// With what he has now, or a name that is proposed to him.
    void Begin(std::string proposedName = {});
    bool offersUpload = false;
    bool hasGivenName = false; // nobody wants to keep it: the first tap makes room for his own
    /// Sends what is new. Whether nothing is left to do; else the editor says why.
    platform::Errand<bool> Submit();

    bool IsSelected(const AvatarOptionCellData& option) const {
        return option.Option == chosen && option.Type != AvatarOptionCellData::OptionType::CustomSet;
    }
    void OnPlayerProfileSelected(const AvatarOptionCellData& option);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void MarkPresentPicture();
    void PopulateAvatarOptions();
    platform::Errand<void> Upload();

    platform::Ref<ScrollingGridView> AvatarOptions;
    platform::Ref<platform::TextField> InputText;
    platform::Ref<platform::Text> ErrorText;
    std::string originalName, offeredName, originalAvatar;
    std::string chosen, chosenAvatar; // as in the grid, and as it is sent; nothing while he keeps what he has
    bool isBusy = false;
};

} // namespace client
