#pragma once

#include "ui/Features.h"

namespace client {

/// Registers the screens for accounts and profiles, and the offers to create an account or to connect one.
void RegisterAccounts(Features& features);

} // namespace client
