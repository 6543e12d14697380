#pragma once

#include "platform/devices/DeviceStore.h"
#include "platform/draw/Bitmap.h"
#include "platform/scene/Signal.h"

#include <boost/describe.hpp>

namespace platform {

enum class Haptics {
    Selection,
    LightImpact,
    MediumImpact,
    HeavyImpact,
    SuccessNotification,
    WarningNotification,
    FailureNotification
};
BOOST_DESCRIBE_ENUM(Haptics, Selection, LightImpact, MediumImpact, HeavyImpact, SuccessNotification,
                    WarningNotification, FailureNotification)

struct MailMessage {
    std::string subject, body;
    bool isHtml = false;
    std::string recipient; ///< if empty, the player chooses one
};

/// Calls services of the operating system, such as the share sheet.
class SystemServices {
public:
    SystemServices(DeviceBridge& bridge, DeviceStore& store) : bridge(bridge), store(store) {}

    /// Simulates opening a web page. Opens a real browser only if a script of DeviceBridge answers
    /// "SystemServices.UsesBrowser" with true, and only for "https://" addresses.
    void OpenUrl(const std::string& address);
    /// Shows the share sheet. Completes when it is closed.
    Task<DeviceResult<bool>> Share(std::string_view title, std::string_view text) {
        return bridge.Ask("SystemServices.Share", {{"title", title}, {"text", text}}, true);
    }
    void ComposeMail(const MailMessage& mail, std::string_view chooserTitle);
    void CopyText(const std::string& text);
    /// Shows a message. Completes when its button is tapped.
    Task<DeviceResult<bool>> Alert(std::string_view title, std::string_view text, std::string_view button) {
        return bridge.Ask("SystemServices.Alert", {{"title", title}, {"text", text}, {"button", button}}, true);
    }
    /// Shows the store's rating dialog, which does not tell what the player chose.
    Task<DeviceResult<bool>> AskForReview() { return bridge.Ask("SystemServices.AskForReview", {}, true); }

    /// Returns the name of the alternate app icon; empty for the default icon.
    std::string AlternateIcon() const { return store.preferences.GetString("AlternateIconName"); }
    void SetAlternateIcon(std::string_view name);

    // --- The player's own pictures.
    bool MayReadPictures() { return bridge.Read("SystemServices.MayReadPictures", true); }
    /// Lets the player choose a picture. Returns its path; empty if the player chooses none.
    Task<DeviceResult<std::string>> PickPicture() {
        return bridge.Ask<std::string>("SystemServices.PickPicture", {}, {});
    }
    /// Asks the player to confirm the picture. Then crops it to a square around its centre, and scales that to `size`
    /// pixels. Returns null if the player cancels.
    Task<std::shared_ptr<Bitmap>> CropPicture(std::shared_ptr<const Bitmap> picture, int size);

    // --- Touch and sound.
    void Play(Haptics feedback) { bridge.Send("SystemServices.Haptics", {{"feedback", json::value_from(feedback)}}); }
    bool IsMuted() const { return muted; }
    /// Simulates the mute switch on the side of the device.
    void TurnMuteSwitch(bool isMuted);
    Signal<bool> muteChanged;

private:
    DeviceBridge& bridge;
    DeviceStore& store;
    bool muted = false;
};

} // namespace platform
