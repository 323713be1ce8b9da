#pragma once

#include "extensions/glue/java/Answer.h"
#include "extensions/glue/s3eTypes.h"

#include <span>
#include <variant>

namespace tessarine::extensions {

/// A Java field and the member that takes its value. A `uint32` takes the low half of a Java long.
template <typename Record>
struct Field {
    const char* name;
    std::variant<char * Record::*, int32 Record::*, uint32 Record::*, bool Record::*> member;
};

/// Copies Java objects of one class into the records of an answer. The fields are looked up once; one that is missing
/// leaves its member zero, as a null object does all of them.
template <typename Record>
class RecordReader {
public:
    RecordReader(Answer& answer, const char* classPath, std::span<const Field<Record>> fields) : m_answer(answer) {
        constexpr const char* kSignatures[] = {"Ljava/lang/String;", "I", "J", "Z"};
        const Local<jclass> type = jni().findClass(classPath);
        for (const Field<Record>& field : fields) {
            if (const jfieldID id = jni().field(type, field.name, kSignatures[field.member.index()]))
                m_fields.emplace_back(id, field);
        }
    }

    [[nodiscard]] Record read(jobject object) const {
        Record record{};
        for (const auto& [id, field] : m_fields) {
            if (object)
                std::visit([&, id = id](auto member) { readField(object, id, record.*member); }, field.member);
        }
        return record;
    }
    /// Null for a null object.
    [[nodiscard]] Record* readOne(jobject object) const {
        return object ? &(*m_answer.make<Record>() = read(object)) : nullptr;
    }
    /// Null for a null or an empty array.
    [[nodiscard]] Record* readAll(jobjectArray objects) const {
        const int count = jni().length(objects);
        Record* records = m_answer.makeList<Record>(count);
        for (int index = 0; index < count; ++index)
            records[index] = read(jni().element(objects, index));
        return records;
    }

private:
    [[nodiscard]] const Jni& jni() const { return m_answer.jni(); }

    void readField(jobject object, jfieldID id, char*& text) const {
        text = m_answer.text(Local<jstring>(jni().operator->(), jni()->GetObjectField(object, id)));
    }
    void readField(jobject object, jfieldID id, int32& number) const { number = jni()->GetIntField(object, id); }
    void readField(jobject object, jfieldID id, uint32& low) const {
        low = static_cast<uint32>(jni()->GetLongField(object, id));
    }
    void readField(jobject object, jfieldID id, bool& flag) const { flag = jni()->GetBooleanField(object, id) != 0; }

    Answer& m_answer;
    std::vector<std::pair<jfieldID, Field<Record>>> m_fields;
};

} // namespace tessarine::extensions
