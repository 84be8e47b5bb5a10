#include "windows/user/Books.h"

#include <unistd.h>

namespace {

std::mutex booksMutex;

} // namespace

// The window thread may be ended by the destructor of any other global.
[[gnu::init_priority(101)]] Books books;
[[gnu::init_priority(101)]] Queue queue;

BooksLock::BooksLock() { booksMutex.lock(); }

BooksLock::~BooksLock()
{
    // Who asks a server reads its events along with the answer, and they no longer end the window thread's
    // sleep.
    if (books.backEnd && books.backEnd->GetDescriptor() >= 0 && !IsWindowThread()) {
        queue.Wake();
    }
    booksMutex.unlock();
}

BooksUnlock::BooksUnlock() { booksMutex.unlock(); }
BooksUnlock::~BooksUnlock() { booksMutex.lock(); }

uint32_t GetCurrentThreadId() { return static_cast<uint32_t>(gettid()); }

bool IsWindowThread() { return queue.GetThread() == GetCurrentThreadId(); }
