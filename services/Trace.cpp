#include "services/Trace.h"

#include "platform/core/Log.h"

namespace client {

static const platform::Log logger("client.Trace");

void Trace::Log(const std::string& line) { logger.Info("{}", line); }

} // namespace client
