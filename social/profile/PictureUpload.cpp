#include "social/profile/PictureUpload.h"

#include "app/ServiceLocator.h"
#include "cosmetics/CosmeticsManager.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "services/social/ProfileImageCache.h"
#include "social/profile/ScreenName.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"

namespace client {

using platform::Bitmap;
using platform::DetachedTask;
using platform::Devices;

namespace {

constexpr int pictureSize = 256;
enum UploadError { Unknown = 1000, InvalidPicture = 1003 };

DetachedTask<bool> ShowUploadFailure(UploadError error) {
    co_await AlertDialog::DisplayFailure(
        Loc::alize("alert_generic_error_header"),
        fmt::format("{}\nCode: {}", Loc::alize("alert_profile_picture_failed"), int(error)));
    co_return false;
}

DetachedTask<bool> Upload(std::string picture) {
    const auto pictures = std::dynamic_pointer_cast<ProfileImageCache>(PictureService::Current);
    if (!pictures) co_return false;
    co_return co_await WithLoadingScreen(pictures->UploadCustomProfilePicture(std::move(picture)),
                                         Loc::alize("loading_screen_custom_avatar"));
}

} // namespace

DetachedTask<bool> PickAndUploadImage() {
    auto& systemServices = Devices::Get().systemServices;
    if (!systemServices.MayReadPictures()) {
        co_await AlertDialog::Display(Loc::alize("permission_needed_header"),
                                      Loc::alize("permission_needed_body_profile_picture"));
        co_return false;
    }
    const auto chosenPath = co_await systemServices.PickPicture();
    if (!chosenPath || chosenPath->empty()) co_return false;

    const auto picture = co_await platform::InBackground([path = *chosenPath] {
        const auto bytes = platform::ReadFile(path);
        return bytes ? Bitmap::Decode(*bytes) : std::unexpected(bytes.error());
    });
    if (!picture) {
        logger.Error("The chosen file is not a valid image: {}", picture.error());
        co_return co_await ShowUploadFailure(InvalidPicture);
    }
    const std::shared_ptr<Bitmap> cropped = co_await systemServices.CropPicture(*picture, pictureSize);
    if (!cropped) co_return false;
    if (!co_await Upload(cropped->ToPng())) co_return co_await ShowUploadFailure(Unknown);
    if (MyAvatarUrl() != "profile_picture" && !co_await ChangeScreenName("", "profile_picture")) co_return false;
    // Removes the cosmetic avatar, which would hide the uploaded picture.
    co_await ServiceLocator::CosmeticsManager->UseCosmetic(0, game::CosmeticType_Avatar);
    co_return true;
}

/// Path of the picture file that the player has dropped onto the window; empty until then. Has a value only while a
/// dialog asks for a picture.
static std::optional<std::string> droppedPicture;

void SimulatePictureChooser() {
    namespace json = platform::json;
    Devices::Get().bridge.Serve(
        "SystemServices.PickPicture", [](json::object) -> platform::Task<platform::DeviceResult<json::value>> {
            droppedPicture.emplace();
            co_await AlertDialog::Display(Loc::alize("drop_picture_header"), Loc::alize("drop_picture_body"),
                                          Loc::alize(game::Embedded, "buttontext_cancel"), true);
            co_return json::value(*std::exchange(droppedPicture, std::nullopt));
        });
}

void DropPicture(std::string path) {
    auto* dialog = ServiceLocator::UI ? ServiceLocator::UI->FindDialog<AlertDialog>() : nullptr;
    if (!dialog || !droppedPicture) return;
    droppedPicture = std::move(path);
    dialog->Close();
}

} // namespace client
