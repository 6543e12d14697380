// Lets tests replace the callbacks in FeatureHooks.
#pragma once

#include "state/FeatureHooks.h"

#include <type_traits>

namespace game {

/// Replaces a callback as long as this object exists: `const TestHook friends(FeatureHooks::IsPlayerFriend, …);`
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
