#pragma once

#include "state/FeatureHooks.h"

#include <type_traits>

namespace game {

/// Replaces a callback as long as this object exists: `const TestHook friends(FeatureHooks::IsPlayerFriend, …);`
template <class Function> class TestHook {
public:
    TestHook(Function& hook, std::type_identity_t<Function> replacement)
        : hook(hook), original(std::exchange(hook, replacement)) {}
    ~TestHook() { hook = original; }
    TestHook(const TestHook&) = delete;

private:
    Function& hook;
    const Function original;
};

} // namespace game
