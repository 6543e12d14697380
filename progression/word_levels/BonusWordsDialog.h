#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

/// A word that was found.
class FoundBonusWord : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> TextLabel;
};

/// The bonus words that a player has found in a level.
class BonusWordsDialog : public AnswerDialog<bool> {
public:
    /// Returns true once the dialog is closed. `known` is for callers that count the hidden words; it is not shown.
    static platform::Task<bool> Display(std::set<std::string> found, int known);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> FoundTotalText;
    platform::Ref<ScrollingGridView> View;
    platform::Ref<platform::Node> OKButton;
};

} // namespace client
