#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Lets a new player choose one of two tile styles, or the game's own letters, and begins a match with them.
class TileStyleIntroDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Select(int tileEtid);
    void OnOptionOneClicked() { Select(0); }
    void OnOptionTwoClicked();
    void OnOptionThreeClicked();
    void OnOkClicked();

    platform::Ref<platform::Node> Option1SelectedState, Option2SelectedState, Option3SelectedState;
    int currentlySelectedETID = 0;
};

/// Once: that the player may look the way he likes.
class GemPersonalizationReminderDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkayClicked();
};

/// Avatars that can be had for a few days only.
class LtoAvatarsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkayClicked();

    std::vector<platform::Ref<platform::Node>> icons;
    platform::Ref<TimeLeftLabel> ltoTimeLabel;
};

/// Whether that has not been said yet, and is true.
bool IsPersonalizationReminderDue();
/// Opens the wardrobe; without a tab at its first page.
void ShowCosmeticInventoryView(const std::string& source, const std::string& tab = {});

} // namespace client
