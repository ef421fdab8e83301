#include <gtest/gtest.h>

#include "Engine/Device/Device.h"
#include "Services/Net/NetLog.h"
#include "TestSupport.h"

namespace Tornik::Tests
{
namespace
{
// These tests write no line into the files of whoever runs them.
class OwnFiles final : public testing::Environment
{
public:
    void SetUp() override
    {
        Device::KeepFilesIn(_folder.Path);
        (void)Services::Net::NetLog::PathOnDisk(); // stays where it is first
    }

private:
    TemporaryFolder _folder;
};
const testing::Environment* const s_ownFiles = testing::AddGlobalTestEnvironment(new OwnFiles);
}
}
