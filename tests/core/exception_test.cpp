/*
 * Checks that a stored exception can be described with its chain of causes and asked for its type
 * and message.
 */
#include "engine/core/exception.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Exception, TellsItsTypeItsMessageAndWhatCausedIt)
{
    const auto cause = std::make_exception_ptr(KeyNotFoundException("CHR1"));
    const auto error = std::make_exception_ptr(InvalidOperationException("no such character", cause));

    EXPECT_EQ(Describe(error), "InvalidOperationException: no such character <- KeyNotFoundException: CHR1");
    EXPECT_NE(As<Exception>(error), nullptr);
    // As looks at the error itself and not at its cause, which would fit.
    EXPECT_EQ(As<KeyNotFoundException>(error), nullptr);
    EXPECT_EQ(MessageOf(std::make_exception_ptr(std::runtime_error("from outside"))), "from outside");
}
