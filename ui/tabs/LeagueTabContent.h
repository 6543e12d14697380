#pragma once

#include "ui/tabs/TabContent.h"

namespace client {

/// The page of the leagues on the home screen. Players in an experiment see the layout `variantAssetPath`.
class LeagueTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d);
    void Init(TabButton& owner) override;

private:
    std::string variantAssetPath;
};

} // namespace client
