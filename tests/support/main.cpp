#include "tests/support/message_boxes.h"

#include <gmock/gmock.h>

#include <cstdio>

int main(int count, char** arguments)
{
    // What a test printed must not be lost when it crashes or is ended.
    std::setvbuf(stdout, nullptr, _IONBF, 0);
    testing::InitGoogleMock(&count, arguments);
    test::WatchForMessageBoxes();
    return RUN_ALL_TESTS();
}
