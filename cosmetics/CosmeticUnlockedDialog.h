#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Celebrates a tile style or an avatar that the player has just got, and offers to equip it.
class CosmeticUnlockedDialog : public AnswerDialog<bool> {
public:
    /// Returns once the dialog is closed; false if there is no such cosmetic. The source goes to analytics.
    static platform::Task<bool> Display(int cosmeticEtid, std::string source, bool isSystemDialog = false);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnUseClicked();

    platform::Ref<platform::Node> picture;
    platform::Ref<platform::Text> nameLabel;
};

bool IsCosmetic(const game::Grant& grant);
/// Shows a dialog for each cosmetic among these rewards.
platform::Task<void> CelebrateCosmetics(std::vector<game::Grant> grants, std::string source, bool isSystemDialog);

} // namespace client
