#pragma once

#include "ui/tabs/TabContent.h"

namespace client {

/// The reward pass's page of the home screen. Each look at it is counted, with what led there.
class RewardPassTabContent : public BaseHomeTabContent {
public:
    static void Describe(platform::Description& d) { BaseHomeTabContent::Describe(d); }
    void Display(const std::string& source) override {
        BaseHomeTabContent::Display(source);
        if (LogViewUI) LogViewUI(source);
    }

    /// Set by the reward pass.
    static inline std::function<void(const std::string& source)> LogViewUI;
};

} // namespace client
