#pragma once

#include <memory>

namespace client {

/// Counts who needs something to stand still: a shop inside an offer inside a video stops the clock once, and it goes
/// on when the last of them has let go, however that came about.
class Holds {
public:
    /// Holds as long as it, or a copy of it, lives.
    using Hold = std::shared_ptr<const void>;
    Hold Take() const { return token; }
    bool IsAny() const { return token.use_count() > 1; }

private:
    std::shared_ptr<const bool> token = std::make_shared<const bool>();
};

} // namespace client
