#include "app/ServiceLocator.h"

#include "app/TimeManager.h"

#include <gtest/gtest.h>

namespace client {

TEST(ServiceLocatorTest, EmptySlotsThrowAnException) {
    ServiceLocator::Clear();
    EXPECT_THROW(ServiceLocator::Time->GameTime(), std::logic_error);
}

} // namespace client
