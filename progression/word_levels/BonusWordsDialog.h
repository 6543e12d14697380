#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

/// Shows one bonus word that the player has found.
class FoundBonusWord : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> TextLabel;
};

/// Shows the bonus words that the player has found in a level.
class BonusWordsDialog : public AnswerDialog<bool> {
public:
    /// Returns true when the dialog is closed. `known` has no effect.
    static platform::Task<bool> Display(std::set<std::string> found, int known);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> FoundTotalText;
    platform::Ref<ScrollingGridView> View;
    platform::Ref<platform::Node> OKButton;
};

} // namespace client
