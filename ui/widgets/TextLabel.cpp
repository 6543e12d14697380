#include "ui/widgets/TextLabel.h"

#include "platform/core/Log.h"
#include "platform/scene/Description.h"
#include "state/ET.h"

namespace client {

namespace {

const platform::Log logger("client.TextLabel");

/// Looks and fonts go by their names alone, wherever content says that they lie.
std::string_view NameIn(const game::AssetRef& asset) {
    const std::string_view path = asset.path();
    return path.substr(path.rfind('/') + 1);
}

} // namespace

void TextLabel::Describe(platform::Description& d) {
    Text::Describe(d);
    d.Optional<&TextLabel::UsePlayerCosmeticNameStyle>();
    // A copy looks like its original, and must find back.
    d.Optional<&TextLabel::usingCosmeticName, &TextLabel::ownStyle, &TextLabel::ownColour>();
}

void TextLabel::OnEnabled() {
    if (!UsePlayerCosmeticNameStyle) return;
    if (const int etid = UsingCosmeticNameEtid ? UsingCosmeticNameEtid() : 0)
        UseCosmeticName(etid);
    else
        ResetFont();
}

void TextLabel::UseCosmeticName(int cosmeticEtid) {
    if (cosmeticEtid == usingCosmeticName) return;
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(cosmeticEtid);
    const auto look = cosmetic ? platform::FontLook::Parse(NameIn(cosmetic->name_material())) : std::nullopt;
    if (!look) return logger.Error("{} is no name style", ET::GetEtidNameStr(cosmeticEtid));

    if (usingCosmeticName == 0) {
        ownStyle = GetStyle();
        ownColour = GetColour();
    }
    usingCosmeticName = cosmeticEtid;
    SetLook(*look);
    if (const auto font = NameIn(cosmetic->name_font()); !font.empty()) SetFont(std::string(font));
    SetColour(platform::white);
}

void TextLabel::ResetFont() {
    if (std::exchange(usingCosmeticName, 0) == 0) return;
    SetStyle(ownStyle);
    SetColour(ownColour);
}

} // namespace client
