#pragma once

#include "console/zentraimemapi.h"

// A console, closed at the end of the test.
class Console {
    struct Releaser {
        void operator()(ZentraIMemAPI* console) const { console->Release(); }
    };
    std::unique_ptr<ZentraIMemAPI, Releaser> m_memAPI{new ZentraIMemAPI};

public:
    ZentraIMemAPI* operator->() const { return m_memAPI.get(); }
    ZentraIMemAPI& operator*() const { return *m_memAPI; }
};
