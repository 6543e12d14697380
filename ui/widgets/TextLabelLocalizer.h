#pragma once

#include "platform/draw/Text.h"

namespace client {

/// Sets the text of a label to a localised text, once, when the label is created. `text="General/play_now"` in a layout
/// adds this component.
class TextLabelLocalizer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Ref<platform::Text> textLabel; // the label to set; if empty, the one on this node
    game::LocalizationSheet locSheet = game::Embedded;
    std::string locKey;
    /// Leaves the label empty in other languages, for texts that make sense only in English.
    bool EmptyNonEnglish = false;

    /// Reads a sheet and a key from a text such as "General/play_now". Returns false if the text has another form.
    bool SetKey(std::string_view sheetAndKey);

private:
    void OnCreated() override; // sets the text early, so that other code can still replace it

    bool isDone = false;
};

/// Registers the layout attribute `text`, which sets a label to a localised text by its key, such as
/// "General/play_now".
void AddLocalizedTextsToLayouts();

} // namespace client
