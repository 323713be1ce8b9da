package com.tarvelmont.amazonaws;

public class extTvmAmazonAwsEvent {
    public String eventName;
    private String entries = "";

    public void addAttribute(extTvmAmazonAwsAttribute attribute) { entries += " " + attribute.name + "=" + attribute.value; }
    public void addMetric(extTvmAmazonAwsMetric metric) { entries += " " + metric.name + "=" + metric.value; }
    @Override public String toString() { return eventName + entries; }
}
