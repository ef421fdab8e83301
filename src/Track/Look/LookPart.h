#pragma once

#include <memory>

namespace Tornik::Track
{
// One subject of a look. Its record is included by those who read it alone, so a new field builds few files anew.
template <typename Record>
class LookPart
{
public:
    LookPart() : _record(std::make_unique<Record>()) {}
    LookPart(const LookPart& other) : _record(std::make_unique<Record>(*other)) {}
    LookPart& operator=(const LookPart& other)
    {
        *_record = *other;
        return *this;
    }
    ~LookPart() = default;

    [[nodiscard]] Record& operator*() { return *_record; }
    [[nodiscard]] const Record& operator*() const { return *_record; }
    [[nodiscard]] Record* operator->() { return _record.get(); }
    [[nodiscard]] const Record* operator->() const { return _record.get(); }

private:
    std::unique_ptr<Record> _record;
};
}
