#pragma once

#include <memory>

namespace client {

/// Counts the reasons to pause something. For example, a video, an offer and a shop may all pause the clock at the same
/// time: it resumes when the last hold is released.
class Holds {
public:
    /// A hold lasts until all its copies are destroyed.
    using Hold = std::shared_ptr<const void>;
    Hold Acquire() const { return token; }
    bool IsHeld() const { return token.use_count() > 1; }

private:
    std::shared_ptr<const bool> token = std::make_shared<const bool>();
};

} // namespace client
