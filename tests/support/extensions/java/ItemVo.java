package com.samsung.android.sdk.iap.lib.vo;

public class ItemVo {
    public Double price;
    public boolean broken;

    public Double getItemPrice() { return price; }
    public String getItemName() {
        if (broken)
            throw new IllegalStateException();
        return "ItemName";
    }
    public String getCurrencyUnit() { return "CurrencyUnit"; }
    public String getItemDesc() { return "ItemDesc"; }
    public String getItemDownloadUrl() { return "ItemDownloadUrl"; }
    public String getItemId() { return "ItemId"; }
    public String getItemImageUrl() { return "ItemImageUrl"; }
    public String getItemPriceString() { return "ItemPriceString"; }
}
