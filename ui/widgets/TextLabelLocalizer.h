#pragma once

#include "platform/draw/Text.h"

namespace client {

/// Sets the localised text of a label, once. `text="General/play_now"` in a layout adds this component.
class TextLabelLocalizer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Ref<platform::Text> textLabel; // empty for the node's own
    game::LocalizationSheet locSheet = game::Embedded;
    std::string locKey;
    bool EmptyNonEnglish = false; // for texts that make sense only in English

    /// Reads "General/play_now"; false for any other text.
    bool SetKey(std::string_view sheetAndKey);

private:
    void OnCreated() override; // runs before other code fills the label

    bool isDone = false;
};

/// Makes `text="General/play_now"` work in layouts.
void AddLocalizedTextsToLayouts();

} // namespace client
