#pragma once

#include "ui/tabs/TabContent.h"

namespace client {

/// The leagues' page of the home screen, which an experiment shows in another form.
class LeagueTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Init(TabButton& owner) override;

private:
    std::string variantAssetPath;
};

} // namespace client
