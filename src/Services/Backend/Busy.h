#pragma once

namespace Tornik::Services::Backend
{
// Holds a flag up for as long as a task runs, however it ends.
class [[nodiscard]] Busy
{
public:
    explicit Busy(bool& flag) : _flag(flag) { _flag = true; }
    Busy(const Busy&) = delete;
    Busy& operator=(const Busy&) = delete;
    ~Busy() { _flag = false; }

private:
    bool& _flag;
};
}
