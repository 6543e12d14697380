#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A reward that the player has received, as DueRewardsDialog shows it. `grants` is empty if the player has won nothing
/// in an event.
struct GrantedReward {
    std::string icon, title;
    std::vector<game::Grant> grants;
};

/// Shows rewards that were granted before, one line for each. Grants nothing itself.
class DueRewardsDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* Layout = "UI/Dialogs/DueRewardsDialog";
    static platform::Task<bool> Display(std::vector<GrantedReward> rewards);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> title, buttonLabel;
    platform::Ref<platform::Node> list, viewport;
    std::vector<platform::Ref<platform::Node>> nothingWon; // shown if no reward was granted
    platform::Ref<class DueRewardLine> lineTemplate;
    float maxListHeight = 0;
};

class DueRewardLine : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Load(const GrantedReward& reward);

private:
    platform::Ref<platform::Image> icon;
    platform::Ref<platform::Text> title;
    std::vector<platform::Ref<ShopBundleSingleItem>> items;
};

} // namespace client
