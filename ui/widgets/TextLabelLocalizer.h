#pragma once

#include "platform/draw/Text.h"

namespace client {

/// Puts a text in the player's language into a label, once. `text="General/play_now"` in a layout adds one.
class TextLabelLocalizer : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Ref<platform::Text> textLabel; // the node's own when there is none
    game::LocalizationSheet locSheet = game::Embedded;
    std::string locKey;
    bool EmptyNonEnglish = false; // for what means something in English only

    /// Reads "General/play_now"; false for any other text.
    bool SetKey(std::string_view sheetAndKey);

private:
    void OnCreated() override; // before code that fills the label

    bool isDone = false;
};

/// Makes `text="General/play_now"` work in layouts.
void AddLocalizedTextsToLayouts();

} // namespace client
