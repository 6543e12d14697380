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
    std::string recipient; ///< the player chooses one when it is empty
};

/// What the system puts in front of the game, or does for it.
class SystemSheets {
public:
    SystemSheets(DeviceDesk& desk, DeviceStore& store) : desk(desk), store(store) {}

    /// A web page, a store's page, "sms:" with a text, or "app-settings:". The script's "SystemSheets.UsesBrowser"
    /// makes web pages appear on the desktop.
    void OpenUrl(const std::string& address);
    /// Ends when the sheet with all the apps that take a text is gone.
    Task<DeviceAnswer<bool>> Share(std::string_view title, std::string_view text) {
        return desk.Ask("SystemSheets.Share", {{"title", title}, {"text", text}}, true);
    }
    void ComposeMail(const MailMessage& mail, std::string_view chooserTitle);
    void CopyText(const std::string& text);
    /// Ends when its one button was tapped.
    Task<DeviceAnswer<bool>> Alert(std::string_view title, std::string_view text, std::string_view button) {
        return desk.Ask("SystemSheets.Alert", {{"title", title}, {"text", text}, {"button", button}}, true);
    }
    /// The store's own question for a rating. Nobody learns what came of it.
    Task<DeviceAnswer<bool>> AskForReview() { return desk.Ask("SystemSheets.AskForReview", {}, true); }

    /// The name of the app's other icon; empty for the usual one.
    std::string AlternateIcon() const { return store.preferences.GetString("AlternateIconName"); }
    void SetAlternateIcon(std::string_view name);

    // --- The player's own pictures.
    bool MayReadPictures() { return desk.Read("SystemSheets.MayReadPictures", true); }
    /// The path of the chosen one; empty when he chose none.
    Task<DeviceAnswer<std::string>> PickPicture() { return desk.Ask<std::string>("SystemSheets.PickPicture", {}, {}); }
    /// A square of a picture, in the size given; none when he changed his mind.
    Task<std::shared_ptr<Bitmap>> CropPicture(std::shared_ptr<const Bitmap> picture, int size);

    // --- Touch and sound.
    void Play(Haptics feedback) { desk.Tell("SystemSheets.Haptics", {{"feedback", json::value_from(feedback)}}); }
    bool IsMuted() const { return muted; }
    /// The switch on the device's side.
    void TurnMuteSwitch(bool isMuted);
    Signal<bool> muteChanged;

private:
    DeviceDesk& desk;
    DeviceStore& store;
    bool muted = false;
};

} // namespace platform
