#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Lets a new player choose one of three tile styles, the first of which is the default. Then starts a match, in which
/// the player can try the tiles.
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

/// Reminds the player once that gems buy new pictures.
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

bool IsPersonalizationReminderDue();
/// Opens the wardrobe at this tab; an empty `tab` stands for the first one.
void ShowCosmeticInventoryView(const std::string& source, const std::string& tab = {});

} // namespace client
