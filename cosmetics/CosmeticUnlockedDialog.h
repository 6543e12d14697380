#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Celebrates a tile style or an avatar that the player has just got, and offers to put it on.
class CosmeticUnlockedDialog : public AnswerDialog<bool> {
public:
    /// Ends once it is closed; false when there is no such thing. The source goes to analytics.
    static platform::Task<bool> Display(int cosmeticEtid, std::string source, bool isSystemDialog = false);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnUseClicked();

    platform::Ref<platform::Node> picture;
    platform::Ref<platform::Text> nameLabel;
};

bool IsCosmetic(const game::Grant& grant);
/// One dialog for each thing to wear among these rewards.
platform::Task<void> CelebrateCosmetics(std::vector<game::Grant> given, std::string source, bool isSystemDialog);

} // namespace client
