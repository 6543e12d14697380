#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Shows a tile style or an avatar that the player has just received, and offers to equip it.
class CosmeticUnlockedDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and completes when it is closed. Returns false if the cosmetic does not exist. `source` is
    /// reported to analytics.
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
