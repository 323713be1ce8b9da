package stage;

import java.lang.reflect.Array;
import java.lang.reflect.Field;
import java.util.*;

/** Reads the values that tests write: null, true, 1.5, 'text', #2 for an object made earlier, [lists], {field: value}. */
final class Literal {
    private final String text;
    private final List<Object> made;
    private int at;

    Literal(String text, List<Object> made) {
        this.text = text;
        this.made = made;
    }

    Object value() {
        if (take('\'')) {
            final String string = upTo("'");
            ++at;
            return string;
        }
        if (take('[')) {
            final ArrayList<Object> list = new ArrayList<>();
            while (!take(']'))
                list.add(value());
            return list;
        }
        if (take('{')) {
            final Map<String, Object> fields = new HashMap<>();
            while (!take('}'))
                fields.put(upTo(":"), value());
            return fields;
        }
        if (take('#'))
            return made.get(Integer.parseInt(upTo(",]}")) - 1);
        final String word = upTo(",]}");
        return switch (word) {
            case "null" -> null;
            case "true", "false" -> word.equals("true");
            default -> Double.valueOf(word);
        };
    }

    static Object convert(Object value, Class<?> type) throws ReflectiveOperationException {
        if (value instanceof List<?> list) {
            final Object array = Array.newInstance(type.getComponentType(), list.size());
            for (int i = 0; i < list.size(); ++i)
                Array.set(array, i, convert(list.get(i), type.getComponentType()));
            return array;
        }
        if (value instanceof Map<?, ?> fields) {
            final Object object = type.getConstructor().newInstance();
            for (final Map.Entry<?, ?> entry : fields.entrySet()) {
                final Field field = type.getField((String) entry.getKey());
                field.set(object, convert(entry.getValue(), field.getType()));
            }
            return object;
        }
        if (value instanceof Double number && type == int.class)
            return number.intValue();
        if (value instanceof Double number && type == long.class)
            return number.longValue();
        return value instanceof Double number && type == float.class ? (Object) number.floatValue() : value;
    }

    private boolean take(char wanted) {
        while (" ,:".indexOf(text.charAt(at)) >= 0)
            ++at;
        final boolean found = text.charAt(at) == wanted;
        at += found ? 1 : 0;
        return found;
    }

    private String upTo(String ends) {
        final int start = at;
        while (at < text.length() && ends.indexOf(text.charAt(at)) < 0)
            ++at;
        return text.substring(start, at);
    }
}
