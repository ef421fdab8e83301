#include <gtest/gtest.h>

#include "Base/MainThread.h"
#include "TestSupport.h"

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    Tornik::MainThread::Claim();
    return RUN_ALL_TESTS();
}

std::string Tornik::Tests::SourceFile(const std::string& path) { return TORNIK_SOURCE_DIR "/" + path; }
