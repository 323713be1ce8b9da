/*
 * Measures what it costs to cross between native code and Java in both directions. A text goes to
 * Java once by plain JNI calls, as the yardstick, and once through a slot of the library. Answers
 * come back in two steps, fired on the Java side and then delivered by the host, and what is to be
 * fired has to be prepared first.
 */
#include "tests/support/extensions/Java.h"
#include "tests/support/extensions/MobileHost.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

namespace tessarine::test {

namespace {

constexpr char kClass[] = "com/ideaworks3d/marmalade/extTvmGooglePlayBilling/extTvmGooglePlayBilling";
constexpr char kToken[] = "a purchase token";
constexpr int kConsumeSlot = 8;

/// The shop's library, on a JVM that checks nothing and with stand-ins that record nothing.
struct Shop {
    Shop() {
        library.init();
        java.answer("silence");
    }

    Java& java = Java::instance(false);
    MobileHost host;
    // Members are initialised in the order of their declaration, and this reference is obtained
    // from the host, so the host has to stand above it. The constructor's body runs after all
    // three.
    const MobileHost::Library& library = host.load("extTvmGooglePlayBilling");
};

void oneTextByHand(benchmark::State& state) {
    const Shop shop;
    JNIEnv* env = shop.java.env();
    const jclass type = env->FindClass(kClass);
    // Class, object and method are looked up once, outside the loop, so that only the work of a
    // single call is timed.
    const jobject object = env->AllocObject(type);
    const jmethodID method = env->GetMethodID(type, "extTvmGooglePlayBillingConsumeItem", "(Ljava/lang/String;)V");
    for (auto _ : state) {
        const jstring text = env->NewStringUTF(kToken);
        env->CallVoidMethod(object, method, text);
        benchmark::DoNotOptimize(env->ExceptionCheck());
        // The loop never returns to Java, which would release local references, so each text has
        // to be released here or they would pile up.
        env->DeleteLocalRef(text);
    }
}
BENCHMARK(oneTextByHand);

/// It is to take at most 1.5 times as long as by hand.
void oneTextThroughASlot(benchmark::State& state) {
    const Shop shop;
    for (auto _ : state)
        shop.library.call(kConsumeSlot, kToken);
}
BENCHMARK(oneTextThroughASlot);

/// From the native to their release, 10,000 are to take 30 ms at most.
void restorePurchases(benchmark::State& state) {
    Shop shop;
    std::string purchases;
    for (int number = 0; number < state.range(0); ++number) {
        // The records differ only in the order number. Each carries 300 characters of filler,
        // which makes 3 million for 10,000 purchases.
        purchases += "{m_OrderID: 'GPA." + std::to_string(number) +
                     "', m_PackageID: 'com.studio.game', m_ProductId: 'gems', "
                     "m_PurchaseToken: 'a purchase token', m_DeveloperPayload: '', m_JSON: '" +
                     std::string(200, 'j') + "', m_Signature: '" + std::string(100, 's') + "'}";
    }
    shop.java.command("prepare", kClass + (" native_RESTORE_CALLBACK [0, null, [" + purchases) + "]]");
    for (auto _ : state) {
        shop.java.command("fire", "here");
        shop.host.deliver();
    }
}
BENCHMARK(restorePurchases)->Arg(10'000)->Unit(benchmark::kMillisecond);

/// Memory and references are to stay flat. A local reference that stayed would show as memory.
void aMillionCallsAndAnswers(benchmark::State& state) {
    Shop shop;
    shop.java.command("prepare", kClass + std::string(" native_CONSUME_CALLBACK [0, 'fine']"));
    const auto exchange = [&](int times) {
        for (int round = 0; round < times; ++round) {
            shop.library.call(kConsumeSlot, kToken);
            shop.java.command("fire", "here");
            shop.host.deliver();
        }
    };
    // These 100,000 exchanges come before the first reading, so that whatever is allocated once
    // and then kept does not count as growth.
    exchange(100'000);
    // This counts the bytes in use from malloc, not the heap of the JVM.
    const auto bytes = static_cast<double>(mallinfo2().uordblks);
    const int references = Java::globalReferences();
    for (auto _ : state)
        exchange(1'000'000);
    state.counters["added_KiB"] = (static_cast<double>(mallinfo2().uordblks) - bytes) / 1024;
    state.counters["added_references"] = Java::globalReferences() - references;
}
BENCHMARK(aMillionCallsAndAnswers)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace

} // namespace tessarine::test
