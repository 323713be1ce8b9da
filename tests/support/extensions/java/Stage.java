package stage;

import java.lang.reflect.Method;
import java.nio.charset.StandardCharsets;
import java.util.*;

/** What the stand-ins for an application's classes have in common. The tests speak to it in UTF-8 bytes. */
public final class Stage {
    private static final Object USUAL = new Object();

    private static final List<String> calls = new ArrayList<>();
    private static final List<Object> made = new ArrayList<>();
    private static Object answer = USUAL;
    private static boolean throwing;
    private static boolean printing;
    private static boolean recording = true;
    private static Runnable prepared;
    private static Object nativeResult;
    private static Thread firing;

    // For the stand-ins. Each records its caller's name with these arguments.

    public static void called(Object... arguments) { record(null, arguments); }
    public static boolean flag(Object... arguments) { return (Boolean) record(true, arguments); }
    public static long number(Object... arguments) { return ((Number) record(5, arguments)).longValue(); }
    public static String text(Object... arguments) { return (String) record("answer", arguments); }
    public static ArrayList<?> list(Object... arguments) { return (ArrayList<?>) record(null, arguments); }

    /** A new object, which is written "#1", "#2" and so on. */
    public static Object object(Object... arguments) {
        final String name = "#" + (made.size() + 1);
        final Object fresh = record(new Object() {
            @Override public String toString() { return name; }
        }, arguments);
        made.add(fresh);
        return fresh;
    }

    private static Object record(Object usual, Object[] arguments) {
        if (!recording)
            return usual;
        final String name = StackWalker.getInstance().walk(frames -> frames.skip(2).findFirst()).get().getMethodName();
        final String list = Arrays.deepToString(
            Arrays.stream(arguments).map(each -> each instanceof Map<?, ?> map ? new TreeMap<>(map) : each).toArray());
        calls.add(name + "(" + list.substring(1, list.length() - 1) + ")");
        if (printing)
            System.err.println(calls.get(calls.size() - 1));
        if (throwing)
            throw new RuntimeException("as the test asked", null, false, false) {};
        return answer == USUAL ? usual : answer;
    }

    // For the tests. Each takes a text and gives one.

    public static byte[] command(byte[] name, byte[] argument) throws Exception {
        final Method method = Stage.class.getDeclaredMethod(new String(name), String.class);
        final Object result = method.invoke(null, new String(argument, StandardCharsets.UTF_8));
        return String.valueOf(result).getBytes(StandardCharsets.UTF_8);
    }

    /** The calls so far, a line each. */
    static String takeCalls(String unused) {
        final String all = String.join("\n", calls);
        calls.clear();
        return all;
    }

    /** What every method answers from now on: a literal, "throw", "silence" for no record, or "" for the usual. */
    static void answer(String literal) {
        throwing = literal.equals("throw");
        recording = !literal.equals("silence");
        answer = literal.isEmpty() || throwing || !recording ? USUAL : new Literal(literal, made).value();
    }

    static void reset(String unused) {
        answer("");
        calls.clear();
        made.clear();
    }

    /** Takes "class native [arguments]". */
    static void prepare(String call) throws Exception {
        final String[] words = call.split(" ", 3);
        final Class<?> type = Class.forName(words[0].replace('/', '.'));
        final Method method = Arrays.stream(type.getMethods()).filter(each -> each.getName().equals(words[1])).findAny().get();
        final List<?> values = (List<?>) new Literal(words[2], made).value();
        final Object[] arguments = new Object[values.size()];
        for (int i = 0; i < arguments.length; ++i)
            arguments[i] = Literal.convert(values.get(i), method.getParameterTypes()[i]);
        final Object target = type.getConstructor().newInstance();
        prepared = () -> {
            try {
                nativeResult = method.invoke(target, arguments);
            } catch (ReflectiveOperationException failure) {
                nativeResult = failure.getCause();
            }
        };
    }

    /** Calls the prepared native on a thread of Java's, or on the caller's. Gives its result or what it threw. */
    static Object fire(String where) throws InterruptedException {
        final Thread thread = new Thread(prepared);
        if (where.equals("here"))
            thread.run();
        else
            thread.start();
        thread.join();
        return nativeResult;
    }

    /** Calls the prepared native that many times on a thread of Java's, and does not wait for it. */
    static void keepFiring(String times) {
        firing = new Thread(() -> {
            for (int left = Integer.parseInt(times); left > 0; --left)
                prepared.run();
        });
        firing.start();
    }

    static boolean isFiring(String unused) {
        return firing.isAlive();
    }

    /** The JVM finds null pointers through the signal that a crash catcher also wants. */
    static int catchNullPointers(String unused) {
        int caught = 0;
        for (int i = 0; i < 100; ++i) {
            try {
                prepared = null;
                prepared.run();
            } catch (NullPointerException expected) {
                ++caught;
            }
        }
        return caught;
    }

    /** From now on the calls go to the error output, for a process that will not live to be asked. */
    static void printCalls(String unused) {
        printing = true;
    }
}
