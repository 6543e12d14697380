#pragma once

#include "platform/draw/Image.h"
#include "ui/Icons.h"
#include "ui/Loc.h"

#include <ranges>

namespace client {

// These functions set a property of widgets that may be missing from the layout or already destroyed. Each takes one
// widget or a list of widgets, and skips missing ones.

template <class T> T* IfPresent(const platform::Ref<T>& target) { return target.Get(); }
template <class T> T* IfPresent(T* target) { return target && !target->IsDestroyed() ? target : nullptr; }

template <class Targets, class Set> void ForPresent(const Targets& targets, Set&& set) {
    if constexpr (std::ranges::range<Targets>) {
        for (const auto& target : targets) ForPresent(target, set);
    } else if (auto* present = IfPresent(targets)) {
        set(*present);
    }
}

/// Shows or hides a node, or the node of a component.
void SafeSetActive(const auto& targets, bool on) {
    ForPresent(targets, [&](auto& target) {
        if constexpr (std::derived_from<std::remove_reference_t<decltype(target)>, platform::Node>)
            target.SetActive(on);
        else
            target.node->SetActive(on);
    });
}

void SafeSetText(const auto& labels, const std::string& text) {
    ForPresent(labels, [&](auto& label) { label.SetText(text); });
}
/// Sets a localised text. Looks it up only if there is a label to show it.
void SafeSetText(const auto& labels, game::LocalizationSheet locSheet, std::string_view locKey,
                 Loc::Substitutions substitutions = {}) {
    std::optional<std::string> text;
    ForPresent(labels, [&](auto& label) {
        if (!text) text = Loc::alize(locSheet, locKey, substitutions);
        label.SetText(*text);
    });
}

inline platform::Colour ToColour(const game::ProtoColor& colour) {
    return platform::Colour::FromBytes(colour.r(), colour.g(), colour.b(), colour.a());
}
/// Sets the colour of texts or images.
void SafeSetColor(const auto& graphics, const platform::Colour& colour) {
    ForPresent(graphics, [&](auto& graphic) { graphic.SetColour(colour); });
}
void SafeSetColor(const auto& graphics, const game::ProtoColor& colour) { SafeSetColor(graphics, ToColour(colour)); }

/// Sets the opacity of texts, images or opacity groups.
void SafeSetAlpha(const auto& targets, float alpha) {
    ForPresent(targets, [&](auto& target) {
        if constexpr (requires { target.SetOpacity(alpha); })
            target.SetOpacity(alpha);
        else
            target.opacity = alpha;
    });
}

void SafeSetFill(const auto& images, float fill) {
    ForPresent(images, [&](auto& image) { image.fillAmount = fill; });
}

/// Sets the state of a StateSwitch or RectTransformSwitch.
void SafeSetState(const auto& switches, const std::string& state) {
    ForPresent(switches, [&](auto& stateSwitch) { stateSwitch.SetState(state); });
}

/// Sets the value of sliders, clamped to the range from 0 to 1.
void SafeSetValue(const auto& sliders, float value) {
    ForPresent(sliders, [&](auto& slider) { slider.SetValue(std::clamp(value, 0.f, 1.f)); });
}

void SafeSetSprite(const auto& images, const platform::Sprite& sprite) {
    ForPresent(images, [&](auto& image) { image.sprite = sprite; });
}
/// Sets the picture at a path. If it does not exist, logs an error and changes nothing.
void SafeSetSprite(const auto& images, const std::string& path) {
    ForPresent(images, [&](auto& image) { SetSprite(image, path); });
}

void SafeSetTexture(const auto& images, const std::shared_ptr<const platform::Texture>& texture) {
    ForPresent(images, [&](auto& image) { image.texture = texture; });
}

/// Shows the asset as an icon. Does nothing if the asset's path is empty.
void SafeSetIcon(const auto& images, const game::AssetRef& assetRef) {
    if (!assetRef.path().empty()) ForPresent(images, [&](auto& image) { SetIcon(image, assetRef); });
}
/// Replaces the parent's children with the asset.
void SafeAddChildSprite(const auto& parents, const game::AssetRef& assetRef) {
    ForPresent(parents, [&](auto& parent) { SetImage(parent, assetRef); });
}

/// Calls Setup(shown) on each widget. `shown` is the object that the widget displays, such as a match.
void SafeSetup(const auto& widgets, const auto& shown) {
    ForPresent(widgets, [&](auto& widget) { widget.Setup(shown); });
}

} // namespace client
