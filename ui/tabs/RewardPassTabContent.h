#pragma once

#include "ui/tabs/TabContent.h"

namespace client {

/// The page of the reward pass on the home screen. Reports to analytics each time that the player opens it, and from
/// where.
class RewardPassTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d) { BaseHomeTabContent::Describe(d); }
    void Display(const std::string& source) override {
        BaseHomeTabContent::Display(source);
        if (LogViewUI) LogViewUI(source);
    }

    /// Reports to analytics that the page was opened. Set by the reward pass feature.
    static inline std::function<void(const std::string& source)> LogViewUI;
};

} // namespace client
