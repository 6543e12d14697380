#include "ui/widgets/TextLabel.h"

#include "platform/core/Log.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"

namespace client {

namespace {

/// Returns the file name without the folder, since name styles and fonts are looked up by file name.
std::string_view FileNameOf(const game::AssetRef& asset) {
    const std::string_view path = asset.path();
    return path.substr(path.rfind('/') + 1);
}

/// Minimum font size for the outline of a player's name style. In smaller text, the outline would cover the letters.
constexpr float minOutlineSize = 45;
platform::Colour ColourForSmallText(const platform::FontLook& look, platform::Colour originalColour) {
    const bool isOnDark = originalColour.r + originalColour.g + originalColour.b > 2;
    return isOnDark ? look.colours.front() : platform::Mix(look.colours.back(), look.edge, .5);
}

} // namespace

void TextLabel::Describe(platform::Description& d) {
    Text::Describe(d);
    d.Optional<&TextLabel::UsePlayerCosmeticNameStyle>();
    // These fields are copied with the node, so that the copy can also restore the original style.
    d.Optional<&TextLabel::usingCosmeticName, &TextLabel::originalStyle, &TextLabel::originalColour>();
}

void TextLabel::OnEnabled() {
    if (!UsePlayerCosmeticNameStyle) return;
    if (const int etid = game::FeatureHooks::UsingCosmeticNameEtid())
        UseCosmeticName(etid);
    else
        ResetFont();
}

void TextLabel::UseCosmeticName(int cosmeticEtid) {
    if (cosmeticEtid == usingCosmeticName) return;
    if (!cosmeticEtid) return ResetFont();
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(cosmeticEtid);
    const auto look = cosmetic ? platform::FontLook::Parse(FileNameOf(cosmetic->name_material())) : std::nullopt;
    if (!look) return logger.Error("{} is no name style", ET::GetEtidNameStr(cosmeticEtid));

    if (usingCosmeticName == 0) {
        originalStyle = GetStyle();
        originalColour = GetColour();
    }
    usingCosmeticName = cosmeticEtid;
    const bool isSmall = originalStyle.size < minOutlineSize && !look->colours.empty();
    SetLook(isSmall ? platform::FontLook() : *look);
    if (const auto font = FileNameOf(cosmetic->name_font()); !font.empty()) SetFont(std::string(font));
    SetColour(isSmall ? ColourForSmallText(*look, originalColour) : platform::white);
}

void TextLabel::ResetFont() {
    if (std::exchange(usingCosmeticName, 0) == 0) return;
    SetStyle(originalStyle);
    SetColour(originalColour);
}

} // namespace client
