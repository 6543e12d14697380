#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A granted reward and its reason. Without `grants` it only shows the result of an event.
struct GrantedReward {
    std::string icon, title;
    std::vector<game::Grant> grants;
};

/// Shows several rewards, one line for each reason. Display only: it grants nothing.
class DueRewardsDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* Layout = "UI/Dialogs/DueRewardsDialog";
    static platform::Task<bool> Display(std::vector<GrantedReward> rewards);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> title, buttonLabel;
    platform::Ref<platform::Node> list, viewport;
    std::vector<platform::Ref<platform::Node>> nothingWon; // shown if the player won nothing
    platform::Ref<class DueRewardLine> lineTemplate;
    float maxListHeight = 0; // maximum height of the list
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
