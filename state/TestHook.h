// For tests of what the player's rules ask and tell other features.
#pragma once

#include "state/FeatureHooks.h"

#include <type_traits>

namespace game {

/// Answers instead of a feature, as long as it lives: `const TestHook friends(FeatureHooks::IsPlayerFriend, …);`
template <class Function> class TestHook {
public:
    TestHook(Function& hook, std::type_identity_t<Function> answer) : hook(hook), before(std::exchange(hook, answer)) {}
    ~TestHook() { hook = before; }
    TestHook(const TestHook&) = delete;

private:
    Function& hook;
    const Function before;
};

} // namespace game
