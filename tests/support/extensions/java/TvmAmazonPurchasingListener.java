package amazoninappbilling;

public class TvmAmazonPurchasingListener {
    public static class TvmProductData {
        public String sku, price, desription, title;
    }
}
