#pragma once

#include "extensions/glue/java/Jni.h"

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

namespace tessarine::extensions {

/// What a native queues for the game: a record with every text and array that it points at. They are freed together,
/// once the host has delivered the record.
class Answer {
public:
    explicit Answer(Jni jni) : m_jni(jni) {}

    [[nodiscard]] const Jni& jni() const { return m_jni; }

    /// That many, all zero.
    template <typename T>
    [[nodiscard]] T* make(int count = 1) {
        static_assert(std::is_trivially_destructible_v<T>);
        const auto size = static_cast<std::size_t>(count);
        T* items = reinterpret_cast<T*>(keep(new char[size * sizeof(T)]));
        std::uninitialized_value_construct_n(items, size);
        return items;
    }
    /// The same, but null for none.
    template <typename T>
    [[nodiscard]] T* makeList(int count) {
        return count > 0 ? make<T>(count) : nullptr;
    }
    /// Null for null, and for an element that the array lacks.
    [[nodiscard]] char* text(jstring string) { return keep(m_jni.JStringToChar(string)); }
    [[nodiscard]] char* text(jobjectArray strings, int index) { return text(m_jni.element<jstring>(strings, index)); }
    [[nodiscard]] char* text(std::string_view utf8);
    [[nodiscard]] char** texts(jobjectArray strings);

    /// For a library that traces the release. Everything is still there when this is called.
    void onRelease(std::function<void()> report) { m_content->report = std::move(report); }

    // Each of these ends the answer's use.

    /// The game gets the pointer, which may be null, or with a size the host's copy of what it points at.
    void send(int notification, const void* data, std::size_t size = 0);
    /// The host copies it with its NUL. Null is null data.
    void sendText(int notification, const char* text);
    template <typename Record>
    void sendRecord(int notification, const Record& record) {
        send(notification, &(*make<Record>() = record));
    }

private:
    struct Content {
        ~Content();

        std::vector<std::unique_ptr<char[]>> blocks;
        std::function<void()> report;
    };

    char* keep(char* block) { return block ? m_content->blocks.emplace_back(block).get() : nullptr; }

    Jni m_jni;
    std::unique_ptr<Content> m_content = std::make_unique<Content>();
};

// The first `count` elements of a Java array, with 0 for each that it lacks.
[[nodiscard]] std::vector<jint> valuesOf(const Jni& jni, jintArray array, int count);
[[nodiscard]] std::vector<jboolean> valuesOf(const Jni& jni, jbooleanArray array, int count);
[[nodiscard]] std::vector<jfloat> valuesOf(const Jni& jni, jfloatArray array, int count);

} // namespace tessarine::extensions
