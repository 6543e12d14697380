#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// What the player has got, and what for. Without any, it only tells how something ended.
struct GivenReward {
    std::string icon, title;
    std::vector<game::Grant> grants;
};

/// Several rewards at once, a line for each thing that brought one. It gives nothing by itself.
class DueRewardsDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* Layout = "UI/Dialogs/DueRewardsDialog";
    static platform::Task<bool> Display(std::vector<GivenReward> given);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> title, buttonLabel;
    platform::Ref<platform::Node> list, viewport;
    std::vector<platform::Ref<platform::Node>> comfort; // for who has won nothing
    platform::Ref<class DueRewardLine> lineTemplate;
    float most = 0; // how high the list may be
};

class DueRewardLine : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Load(const GivenReward& given);

private:
    platform::Ref<platform::Image> icon;
    platform::Ref<platform::Text> title;
    std::vector<platform::Ref<ShopBundleSingleItem>> items;
};

} // namespace client
