#include "ui/widgets/TextLabelLocalizer.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Description.h"
#include "ui/Loc.h"

namespace client {

void TextLabelLocalizer::Describe(platform::Description& d) {
    d.Optional<&TextLabelLocalizer::textLabel, &TextLabelLocalizer::locSheet, &TextLabelLocalizer::locKey,
               &TextLabelLocalizer::EmptyNonEnglish>();
    d.Optional<&TextLabelLocalizer::isDone>(); // copied too; otherwise copies would set their text again
}

bool TextLabelLocalizer::SetKey(std::string_view sheetAndKey) {
    const auto slash = sheetAndKey.find('/');
    return slash != sheetAndKey.npos &&
           game::LocalizationSheet_Parse(std::string(sheetAndKey.substr(0, slash)), &locSheet) &&
           !(locKey = sheetAndKey.substr(slash + 1)).empty();
}

void TextLabelLocalizer::OnCreated() {
    platform::Text* label = textLabel ? textLabel.Get() : node->Get<platform::Text>();
    if (!label || std::exchange(isDone, true)) return;
    if (locKey.empty()) return logger.Error("TextLabel has an empty loc key: {}", node->Path());
    if (!Loc::HasKey(locSheet, locKey))
        return logger.Error("TextLabel had an invalid loc sheet / loc key ({}/{}) : {}",
                            game::LocalizationSheet_Name(locSheet), locKey, node->Path());
    const bool isHidden =
        EmptyNonEnglish && ServiceLocator::Preferences && !ServiceLocator::Preferences->IsEnglishPlayer();
    label->SetText(isHidden ? "" : Loc::alize(locSheet, locKey));
}

void AddLocalizedTextsToLayouts() {
    platform::RegisterLayoutAttribute("text", [](platform::Node& node, std::string_view value) {
        TextLabelLocalizer parsed;
        if (node.Get<platform::Text>() && parsed.SetKey(value)) node.GetOrAdd<TextLabelLocalizer>().SetKey(value);
        return false; // false: also assigns the key to the label, which shows it until OnCreated sets the text
    });
}

} // namespace client
