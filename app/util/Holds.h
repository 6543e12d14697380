#pragma once

#include <memory>

namespace client {

/// Counts the reasons to pause something: a shop inside an offer inside a video pauses the clock once, and it resumes
/// when the last hold is released.
class Holds {
public:
    /// Released when it and all its copies are destroyed.
    using Hold = std::shared_ptr<const void>;
    Hold Acquire() const { return token; }
    bool IsHeld() const { return token.use_count() > 1; }

private:
    std::shared_ptr<const bool> token = std::make_shared<const bool>();
};

} // namespace client
