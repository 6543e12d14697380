#include "platform/devices/SystemServices.h"

#include <cairo.h>
#include <SDL.h>

namespace platform {

void SystemServices::OpenUrl(const std::string& address) {
    json::object arguments{{"address", address}};
    if (!address.starts_with("https://") || !bridge.Read("SystemServices.UsesBrowser", false))
        return WrapErrors(bridge.Ask("SystemServices.OpenUrl", std::move(arguments), true));
    bridge.Send("SystemServices.OpenUrl", std::move(arguments));
    SDL_OpenURL(address.c_str());
}

void SystemServices::ComposeMail(const MailMessage& mail, std::string_view chooserTitle) {
    WrapErrors(bridge.Ask("SystemServices.ComposeMail",
                          {{"subject", mail.subject},
                           {"body", mail.body},
                           {"isHtml", mail.isHtml},
                           {"recipient", mail.recipient},
                           {"chooserTitle", chooserTitle}},
                          true));
}

void SystemServices::CopyText(const std::string& text) {
    bridge.Send("SystemServices.CopyText", {{"text", text}});
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

void SystemServices::SetAlternateIcon(std::string_view name) {
    store.preferences.SetString("AlternateIconName", name);
    bridge.Send("SystemServices.SetAlternateIcon", {{"name", name}});
}

void SystemServices::TurnMuteSwitch(bool isMuted) {
    if (std::exchange(muted, isMuted) != isMuted) muteChanged(isMuted);
}

namespace {

/// Crops the picture to the largest square around its centre, and scales that to `size` pixels.
std::shared_ptr<Bitmap> Crop(const Bitmap& picture, int size) {
    auto square = std::make_shared<Bitmap>(size, size);
    square->Draw([&](cairo_surface_t* surface) {
        const double scale = double(size) / std::min(picture.Width(), picture.Height());
        auto* pixels = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(picture.Pixels().data()));
        cairo_surface_t* source = cairo_image_surface_create_for_data(pixels, CAIRO_FORMAT_ARGB32, picture.Width(),
                                                                      picture.Height(), picture.Width() * 4);
        cairo_t* context = cairo_create(surface);
        cairo_set_source_rgb(context, 1, 1, 1);
        cairo_paint(context);
        cairo_translate(context, size / 2., size / 2.);
        cairo_scale(context, scale, scale);
        cairo_set_source_surface(context, source, -picture.Width() / 2., -picture.Height() / 2.);
        cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_GOOD);
        cairo_paint(context);
        cairo_destroy(context);
        cairo_surface_destroy(source);
    });
    return square;
}

Task<std::shared_ptr<Bitmap>> CropWhenConfirmed(Task<DeviceResult<bool>> confirmation,
                                                std::shared_ptr<const Bitmap> picture, int size) {
    const auto answer = co_await confirmation;
    co_return answer.value_or(false) ? Crop(*picture, size) : nullptr;
}

} // namespace

Task<std::shared_ptr<Bitmap>> SystemServices::CropPicture(std::shared_ptr<const Bitmap> picture, int size) {
    return CropWhenConfirmed(bridge.Ask("SystemServices.CropPicture", {{"size", size}}, true), std::move(picture),
                             size);
}

} // namespace platform
