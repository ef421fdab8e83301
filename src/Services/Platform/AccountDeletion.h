#pragma once

namespace Tornik::Services::Platform
{
// Deletes the account and all that the device holds of it.
struct AccountDeletion
{
    static inline bool Running = false; // meanwhile nothing synchronises
};
}
