#include "social/profile/ProfileEditor.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/StringUtils.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/scene/Description.h"
#include "services/social/LastProfile.h"
#include "services/social/SocialManager.h"
#include "social/profile/PictureUpload.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/profile/ScreenName.h"
#include "state/Feature.h"
#include "state/LivePlayer.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/PlayerIcons.h"

namespace client {

using enum AvatarOptionCellData::OptionType;

namespace {

constexpr const char *uploaded = "profile_picture", *worn = "worn";

const PlayerProfile& Me() { return ServiceLocator::Social->Me(); }

/// Translates the default name that the service gives to new players, such as "Player1002".
std::string TranslateGeneratedName(const std::string& name) {
    constexpr std::string_view prefix = "Player";
    const std::string number = name.starts_with(prefix) ? name.substr(prefix.size()) : "";
    const bool isGenerated =
        !number.empty() && std::ranges::all_of(number, [](char c) { return c >= '0' && c <= '9'; });
    return isGenerated ? Loc::alize("profile_given_name", {{"number", number}}) : name;
}

} // namespace

// --- A picture to choose

void AvatarOptionCell::Describe(platform::Description& d) {
    d.Bind<&AvatarOptionCell::ImageContainer, &AvatarOptionCell::SelectedState, &AvatarOptionCell::SetCustomState,
           &AvatarOptionCell::OnClick>();
}

void AvatarOptionCell::OnNewDataReceived() {
    const auto& option = DataAs<AvatarOptionCellData>();
    for (platform::Node* oldPicture : ImageContainer->Children()) Destroy(oldPicture);
    SelectedState->SetActive(option.Editor->IsSelected(option));
    SetCustomState->SetActive(option.Type == CustomSet);
    platform::Node& pictureNode = CreatePictureNode(*ImageContainer);
    if (option.Type == Canned) LoadCannedAvatarIcon(option.Option, pictureNode);
    if (option.Type == Url) WrapErrors(LoadCustomIcon(option.Option, pictureNode));
    if (option.Type == Worn) WrapErrors(LoadPlayerProfileIcon(GetMyPicture(), pictureNode));
    if (option.Type == Custom) {
        PlayerPicture picture = ToPicture(Me());
        picture.AvatarUrl = uploaded;
        WrapErrors(LoadPlayerProfileIcon(std::move(picture), pictureNode, true));
    }
}

void AvatarOptionCell::OnClick() {
    const auto& option = DataAs<AvatarOptionCellData>();
    option.Editor->OnPlayerProfileSelected(option);
}

// --- The editor

void ProfileEditor::Describe(platform::Description& d) {
    d.Bind<&ProfileEditor::AvatarOptions, &ProfileEditor::InputText, &ProfileEditor::ErrorText>();
}

void ProfileEditor::OnCreated() {
    InputText->focusGained.Add(*this, [this] {
        if (isNameGenerated && InputText->GetText() == initialName) InputText->SetText("");
    });
    // Remove the error message, which was about the previous name.
    InputText->changed.Add(*this, [this](auto&) { ErrorText->SetText(""); });
    InputText->editingEnded.Add(*this, [this](const std::string& name) {
        if (isNameGenerated && Trim(name).empty()) InputText->SetText(initialName);
    });
}

void ProfileEditor::LoadCurrentProfile(std::string proposedName) {
    originalName = Me().ScreenNameWithoutSuffix();
    initialName = isNameGenerated ? TranslateGeneratedName(originalName) : originalName;
    InputText->SetText(proposedName.empty() ? initialName : std::move(proposedName));
    ErrorText->SetText("");
    if (const auto refused = TakeRefusedName()) {
        InputText->SetText(refused->Name);
        ErrorText->SetText(Loc::alize(GetNameErrorKey(refused->ErrorCode)));
    }
    AvatarOptions->Init();
    SelectCurrentPicture();
    PopulateAvatarOptions();
}

void ProfileEditor::SelectCurrentPicture() {
    const bool hasCosmeticAvatar = GameState::Player->record.cosmetic_state().avatar_state().avatar_etid() > 0;
    const PlayerPicture servicePicture = ToPicture(Me()), currentPicture = GetMyPicture();
    const auto getOption = [&](const PlayerPicture& picture) {
        const std::string avatarName = picture.CannedAvatarIcon();
        return hasCosmeticAvatar ? worn : avatarName.empty() ? picture.AvatarUrl : avatarName;
    };
    originalOption = getOption(servicePicture);
    selectedOption = getOption(currentPicture);
    newAvatarUrl = selectedOption == originalOption ? "" : currentPicture.AvatarUrl;
}

void ProfileEditor::PopulateAvatarOptions() {
    GridItems options;
    const auto addOption = [&](AvatarOptionCellData::OptionType type, std::string option) {
        auto cell = std::make_shared<AvatarOptionCellData>();
        cell->Type = type;
        cell->Option = std::move(option);
        cell->Editor = *this;
        options.push_back(std::move(cell));
    };
    if (originalOption == worn) addOption(Worn, worn);
    if (offersUpload && Feature::IsUnlocked(game::KnownETs::FeatureCustomProfilePic)) addOption(CustomSet, "");
    if (Me().CanUseUploadedProfilePicture()) addOption(Custom, uploaded);
    if (HasProviderPicture()) addOption(Url, Me().CustomAvatarUrl);
    auto names =
        PictureService::Current ? PictureService::Current->AvailableProfileImages() : std::vector<std::string>();
    // Move the current picture to the front.
    std::ranges::stable_partition(names, [this](const std::string& name) { return name == selectedOption; });
    for (std::string& name : names) addOption(Canned, std::move(name));
    AvatarOptions->Populate(std::move(options));
}

void ProfileEditor::OnPlayerProfileSelected(const AvatarOptionCellData& option) {
    if (option.Type == CustomSet) return WrapErrors(Upload());
    if (option.Option == selectedOption) return;
    selectedOption = option.Option;
    newAvatarUrl = option.Type == Canned ? "Avatar:" + selectedOption : option.Type == Worn ? "" : selectedOption;
    AvatarOptions->Refresh();
}

platform::DetachedTask<void> ProfileEditor::Upload() {
    if (!co_await PickAndUploadImage() || !node) co_return;
    SelectCurrentPicture(); // the upload has already changed the player's picture
    PopulateAvatarOptions();
}

platform::DetachedTask<bool> ProfileEditor::Submit() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return false;
    const std::string name = InputText->GetText();
    if (name == originalName && selectedOption == originalOption) co_return true;
    const int nameError = ValidateScreenName(name);
    ErrorText->SetText(nameError ? Loc::alize(GetNameErrorKey(nameError)) : "");
    if (nameError) co_return false;
    // If this is empty, the service keeps the picture.
    const std::string avatar = newAvatarUrl;
    const int error = co_await WithLoadingScreen(
        name == originalName ? ChangePicture(avatar) : SendScreenName(std::string(Trim(name)), avatar),
        Loc::alize("screen_name_loading_title"), Loc::alize("screen_name_loading_body"));
    if (error == ServiceError::OK) {
        PlayClip("LevelComplete");
        if (!avatar.empty()) co_await ServiceLocator::CosmeticsManager->UseCosmetic(0, game::CosmeticType_Avatar);
    } else if (node) {
        ErrorText->SetText(Loc::alize(GetNameErrorKey(error)));
    }
    co_return error == ServiceError::OK;
}

} // namespace client
