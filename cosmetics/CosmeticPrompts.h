#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Lets a new player choose one of two tile styles or the default letters, and begins a match with them.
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

/// Reminds the player once that pictures, names and tiles can be changed.
class GemPersonalizationReminderDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkayClicked();
};

/// Shows avatars that are available for a few days only.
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

/// Whether the player can change cosmetics and has not seen the reminder yet.
bool IsPersonalizationReminderDue();
/// Opens the wardrobe at this tab; at the first one if it is empty.
void ShowCosmeticInventoryView(const std::string& source, const std::string& tab = {});

} // namespace client
