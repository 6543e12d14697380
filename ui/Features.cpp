#include "ui/Features.h"

#include "platform/core/Log.h"

namespace client {

namespace {
const platform::Log logger("client.Features");
}

void Features::Call(Moment moment) const {
    const auto found = atMoments.find(moment);
    if (found == atMoments.end()) return;
    for (const auto& work : found->second) try {
            work();
        } catch (const std::exception& error) {
            logger.Error("A feature failed at moment {}: {}", int(moment), error.what());
        }
}

} // namespace client
