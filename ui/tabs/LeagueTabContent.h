#pragma once

#include "ui/tabs/TabContent.h"

namespace client {

/// The page of the leagues on the home screen. An experiment changes its layout.
class LeagueTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Init(TabButton& owner) override;

private:
    std::string variantAssetPath;
};

} // namespace client
